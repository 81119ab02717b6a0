import { generatePath, Link } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'

import type { DefaultDevkitDevice } from '../../../shared/frame/devkit-target.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import type { PageFeature } from '../page-feature.tsx'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useChannelManagement } from './channel-management.ts'
import { CHANNEL_PER_TYPE_LIMIT, useSubscribedChannels } from './subscribed-channels.ts'
import { useLocalDevicePersistor, useTrackDefaultDevkitDevicePersistor } from './devkits.ts'

test("the member's channels are those of the open game, with a limit for each type", async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const [comet, harbor] = ['Comet', 'Harbor'].map((name) => studio.world.game(name))
  for (let at = 1; at <= CHANNEL_PER_TYPE_LIMIT; at++) comet!.playtest(`Round ${at}`).subscribe(ada)
  comet!.channel('Nightly').subscribe(ada)
  comet!.channel('Old', { archived: true }).subscribe(ada)
  harbor!.channel('Quay').subscribe(ada)

  const shown: string[] = []
  function Channels() {
    const { subscribedChannelByType, subscribedChannelPermission: may } = useChannelManagement()
    const { data, isLoading } = subscribedChannelByType
    const names = [...data.distribution, ...data.archived].map(({ name }) => name).join(', ')
    const counts = `${data.playtest.length} ${may.isAllowedToCreatePlaytest} ${may.isAllowedToCreateDistribution}`
    shown.push(isLoading ? 'loading' : `${names} ${counts}`)
    return (
      <>
        <p>{shown.at(-1)}</p>
        <Link to={generatePath(gamePath.channels, { gameId: harbor!.id })}>To the harbor</Link>
      </>
    )
  }
  const feature: PageFeature = { gameRoutes: [{ path: gamePath.channels, Component: Channels }] }
  const at = generatePath(gamePath.channels, { gameId: comet!.id })
  const page = await open(feature, { as: ada, at })
  await page.sees('Nightly, Old 50 false true')
  await page.press('To the harbor')
  await page.sees('Quay 0 true true')
  expect(new Set(shown)).toEqual(new Set(['loading', 'Nightly, Old 50 false true', 'Quay 0 true true']))
})

test('a member who follows more archived channels than the limit sees them all', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  // Archiving by colleagues can exceed the limit.
  for (let at = 0; at <= CHANNEL_PER_TYPE_LIMIT; at++)
    comet.channel(`Old ${at}`, { archived: true }).subscribe(ada)
  const Channels = () => `follows ${useSubscribedChannels().data.archived.length}.`
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open({ gameRoutes: [{ path: gamePath.channels, Component: Channels }] }, { as: ada, at })
  await page.sees('follows 51.')
})

test("a refused request doesn't remove channels that the member follows", async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  comet.playtest('Round 1').subscribe(ada)
  comet.channel('Nightly').subscribe(ada)
  function Channels() {
    const { data, fetchData } = useSubscribedChannels()
    const game = { namespace: studio.world.namespace, gameId: comet.id }
    return (
      <button type="button" onClick={() => void fetchData(game)}>
        {[...data.distribution, ...data.playtest].map(({ name }) => name).join(', ')}
      </button>
    )
  }
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open({ gameRoutes: [{ path: gamePath.channels, Component: Channels }] }, { as: ada, at })
  await page.find('Nightly, Round 1')
  comet.playtest('Round 2').subscribe(ada)
  studio.faults.next('GET */channels/me', { status: 429 })
  await page.press('Nightly, Round 1')
  await page.find('Nightly, Round 1, Round 2')
})

test('a channel joined during the first requests appears afterwards', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  function Channels() {
    const { data, fetchData } = useSubscribedChannels()
    const game = { namespace: studio.world.namespace, gameId: comet.id }
    return (
      <button type="button" onClick={() => void fetchData(game)}>
        {`follows ${data.distribution.length}`}
      </button>
    )
  }
  const others = Promise.withResolvers<void>()
  const asked = vi.spyOn(globalThis, 'fetch')
  onTestFinished(() => asked.mockRestore())
  const countLists = () =>
    asked.mock.calls.filter(([address]) => JSON.stringify(address).includes('/channels/me'))
  // The first request gets its response, and the other two have to wait.
  studio.faults.next('GET */channels/me', { until: others.promise }, 2)
  studio.faults.next('GET */channels/me', { until: Promise.resolve() })
  const at = generatePath(gamePath.channels, { gameId: comet.id })
  const page = await open({ gameRoutes: [{ path: gamePath.channels, Component: Channels }] }, { as: ada, at })
  await vi.waitFor(() => expect(countLists()).toHaveLength(3))
  comet.channel('Nightly').subscribe(ada)
  await page.press('follows 0')
  others.resolve()
  await page.find('follows 1')
})

test('each member has their own devkits, and several quick changes are all saved', async () => {
  const { studio, open } = await startScreenTest()
  const [ada, luis] = [studio.world.member('Ada Brandt', 'admin'), studio.world.member('Luis Ferreira')]
  const key = ['local-device-group']
  const stored = { [ada.userId]: { ps5: { old: { id: 'of another hub' } } } }
  await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data: JSON.stringify(stored) })

  const group = (name: string) => {
    const times = { created_at: '', updated_at: '', deleted_at: null }
    return { ...times, id: name, name, description: '', total_members: 1 }
  }
  const device: DefaultDevkitDevice = {
    devkitDevice: { type: 'device', device: { id: 'd', name: 'Desk 4', ipAddress: '10.0.0.4' } },
  }
  function Devkits() {
    const { localDeviceGroupList, ...groups } = useLocalDevicePersistor({ platform: 'ps5' })
    const { defaultDevkitDevice, saveTrackDefaultDevkitDevice } = useTrackDefaultDevkitDevicePersistor()
    const arrange = () => {
      for (const name of ['Desk', 'Lab', 'Attic'])
        void groups.onSaveLocalDeviceGroup(name, group(name), 'ps5')
      void groups.onDeleteLocalDeviceGroup('Lab', 'ps5')
      for (const track of ['track-1', 'track-2']) void saveTrackDefaultDevkitDevice(track, device)
    }
    return (
      <>
        <p>{`has ${[...Object.keys(localDeviceGroupList), ...Object.keys(defaultDevkitDevice)].join(' ')}.`}</p>
        <button type="button" onClick={arrange}>
          Arrange
        </button>
      </>
    )
  }
  const page = await open(<Devkits />, { as: ada })
  await page.press('Arrange')
  await page.sees('has Desk Attic track-1 track-2.')
  await open(<Devkits />, { as: luis })
  await page.sees('has .')
  await page.press('Arrange')
  await page.sees('has Desk Attic track-1 track-2.')

  const after = await stateManagerRendererProxy.loadPersistentNamedState({ key })
  const groups = { Desk: group('Desk'), Attic: group('Attic') }
  expect(JSON.parse((after as { right: string }).right)).toEqual({
    [ada.userId]: { ps5: { ...stored[ada.userId]!.ps5, ...groups } },
    [luis.userId]: { ps5: groups },
  })
})
