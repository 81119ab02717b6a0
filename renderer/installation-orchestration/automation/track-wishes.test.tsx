import { expect, test } from 'vitest'

import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import {
  trackInstallationAutomationEvents,
  TrackInstallationAutomationPersistorProvider,
  useAutomationTrackPersistor,
} from './track-wishes.ts'
import type { TrackAutomation } from './track-wishes.ts'

const key = ['track-installation-automation']
const playing: TrackAutomation = {
  platformName: 'windows',
  autoDownload: true,
  autoPlay: true,
  launchArgument: '  -windowed ',
  autoDeploy: false,
  devkitAddress: null,
  devkitName: null,
}
const deployedTo = (devkitAddress: string): TrackAutomation => ({
  ...playing,
  launchArgument: '',
  autoDeploy: true,
  devkitAddress,
  devkitName: '',
})

function Wishes() {
  const wishes = useAutomationTrackPersistor()!
  const edit = () => {
    void wishes.editTrack('desk', playing)
    for (const [track, address] of [
      ['lab', '10.0.0.4'],
      ['attic', '10.0.0.4'],
      ['hall', '10.0.0.5'],
    ]) {
      void wishes.editTrack(track!, deployedTo(address!))
    }
  }
  const shown = Object.entries(wishes.trackInstallationAutomationConfigsMap)
  return (
    <>
      <p>{`has ${shown.map(([track, { launchArgument }]) => `${track} ${launchArgument}`).join(', ')}.`}</p>
      <button type="button" onClick={edit}>
        Edit
      </button>
      <button type="button" onClick={() => void wishes.removeTrack('desk')}>
        Remove
      </button>
    </>
  )
}

test('each member has their own settings, and they are removed for a devkit that was replaced by another one', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const others = { luis: { desk: playing }, [ada.userId]: { old: { autoDownload: 'of another hub' } } }
  await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data: JSON.stringify(others) })

  const page = await open(<Wishes />, {
    as: ada,
    providers: [TrackInstallationAutomationPersistorProvider],
  })
  await page.sees('has .')
  await page.press('Edit')
  await page.sees('has desk -windowed, lab null, attic null, hall null.')
  trackInstallationAutomationEvents.emit('deviceDataChanged', '10.0.0.4')
  await page.sees('has desk -windowed, hall null.')
  await page.press('Remove')
  await page.sees('has hall null.')

  const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
  expect(JSON.parse((stored as { right: string }).right)).toEqual({
    luis: others.luis,
    [ada.userId]: {
      ...others[ada.userId],
      hall: { ...deployedTo('10.0.0.5'), launchArgument: null },
    },
  })
})
