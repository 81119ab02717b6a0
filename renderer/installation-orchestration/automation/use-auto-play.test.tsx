import type { PropsWithChildren } from 'react'
import { Link, useLocation } from 'react-router'
import { expect, test, vi } from 'vitest'

import { AppVarsContext, useAppVars } from '../../foundation/bridge/app-vars.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { autoDeployPlayEvents } from './after-update.ts'
import { makeWish } from './edit-wish.ts'
import { TrackInstallationAutomationPersistorProvider, useAutomationTrackPersistor } from './track-wishes.ts'
import { AutoPlay } from './use-auto-play.ts'

const OnWindows = ({ children }: PropsWithChildren) => (
  <AppVarsContext value={{ ...useAppVars(), processInfo: { platform: 'win32', arch: 'x64' } }}>
    {children}
  </AppVarsContext>
)

test("a game starts automatically only for the member who wants it, and only on a channel's page", async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const [ada, luis] = [world.member('Ada Brandt', 'admin'), world.member('Luis Ferreira', 'qa')]
  const game = world.game('Comet')
  const playing = { ...makeWish('windows'), autoPlay: true, launchArgument: '-log' }
  // Starting this one would show a message.
  const plain = { ...playing, launchArgument: '' }
  const wishes = { [ada.userId]: { nightly: playing, weekly: plain }, [luis.userId]: { beta: plain } }
  await stateManagerRendererProxy.savePersistentNamedStateAsync({
    key: ['track-installation-automation'],
    data: JSON.stringify(wishes),
  })
  function GamePage() {
    const known = useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap ?? {}
    return (
      <>
        <p>{`wishes for ${Object.keys(known).join()} at ${useLocation().pathname}`}</p>
        <Link to={`/games/${game.id}/channels/discover`}>Channels</Link>
      </>
    )
  }
  const arrive = (id: string) =>
    autoDeployPlayEvents.emit('installation', {
      label: 'Comet',
      track: { id, name: id, launch_argument: '' } as never,
      gameInfo: { game: { id: game.id, name: 'Comet' }, namespace: world.namespace },
      binding: { controlId: id, criteria: {} as never },
      target: { platform: 'windows', arch: 'x64' },
    })

  const feature = { gameRoutes: [{ path: '*', Component: GamePage }], gameWorkers: [AutoPlay] }
  const page = await open(feature, {
    as: ada,
    at: `/games/${game.id}/devices`,
    providers: [OnWindows, TrackInstallationAutomationPersistorProvider],
  })
  await page.sees('wishes for nightly,weekly')
  arrive('weekly')
  await page.press('Channels')
  await vi.waitFor(() => {
    arrive('beta')
    arrive('nightly')
    // The game cannot start, since nothing is installed here. The message proves that the hub has tried.
    expect(document.body.textContent).toContain('Game Cannot Be Played!')
  }, 60_000)
  expect(document.body.textContent).not.toContain('Cannot get default launch arguments')
})
