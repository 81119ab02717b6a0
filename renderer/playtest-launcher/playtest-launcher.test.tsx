import { Activity } from 'react'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'

import { isRight, right, rightOrNull } from '../../shared/core/result.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import { APIAsyncParamContext } from '../foundation/bridge/api-async-param.tsx'
import { AppVarsContext } from '../foundation/bridge/app-vars.ts'
import {
  controlBindingProxy,
  downloadManagerProxy,
  sessionManagerProxy,
  smartBuildManagerProxy,
} from '../foundation/proxies/proxies.ts'
import {
  AppStateContainer,
  AppStateContext,
  CurrentNamespace,
  CurrentUser,
  ownWindow,
  useAppState,
} from '../foundation/state/state.ts'
import { admitPage } from '../foundation/testing/main-process.ts'
import type { ExecuteFn } from '../installation/installation.ts'
import { makePath } from '../installation-orchestration/installation-orchestration.ts'
import type { BuildBinding, PlayRequest } from '../installation-orchestration/installation-orchestration.ts'
import { startEngineTest } from '../installation-orchestration/testing/engine-test.ts'
import { screen } from '../page-shell/testing/screen-test.tsx'
import { findAll, nameOf } from '../widgets/testing.tsx'
import { usePlaytestLauncher } from './playtest-launcher.ts'

interface Scripts {
  pre_script?: string
  post_script?: string
}

/** Installs a build, and plays it in the same way as the page of a playtest. */
async function startPlaytest({ smart = false } = {}) {
  const machine = await startEngineTest({ env: { NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING: 'true' } })
  const { studio, startPage, orderOf, has, apiAsyncParam } = machine
  const build = studio.world
    .game('Comet')
    .build({ platform: 'linux', name: 'Nightly', playable: true, smart })
  const track =
    studio.world.games[0] && studio.world.game('Comet').channel('Main').track('Desktop', build).row
  const actions = await startPage()
  const { controlId } = rightOrNull(await actions.addInstallJob(orderOf(build, track!)))!
  await has(build)
  const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
  admitPage(studio)

  const appVars = {
    runtime: { HOME: '/home/ada' },
    vars: studio.hubVars,
    libsAbsolutePaths: { NIMBREL_CLI: '/libs/cli' },
  } as unknown as AppVars
  const state = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false })
  onTestFinished(() => {
    root.unmount()
    container.remove()
    Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  })

  async function play(
    scripts: Scripts,
    request: Partial<PlayRequest> = {},
    executeFn: ExecuteFn = actions.doExecute,
  ) {
    const onStart = vi.fn<(start: Awaited<ReturnType<ExecuteFn>>) => void>()
    function Playtest() {
      const { overrideFor, dialog } = usePlaytestLauncher()
      const override = overrideFor({ ...track!, pre_script: '', post_script: '', ...scripts })
      const playWithScripts = () => {
        if (!override?.execute || !isRight(override.execute)) throw new Error('The track has no script')
        const executeParams: Parameters<ExecuteFn> = [{ binding, ...request }]
        void override.execute.right({ executeFn, executeParams }).then(onStart)
      }
      return (
        <>
          <button onClick={playWithScripts}>Play</button>
          {dialog}
        </>
      )
    }
    // Removes the previous page, so that its texts aren't mistaken for those of this one.
    flushSync(() => root.render(null))
    root.render(
      <AppVarsContext value={appVars}>
        <APIAsyncParamContext value={apiAsyncParam}>
          <CurrentUser.Context value={studio.world.members[0]!}>
            <CurrentNamespace.Context value={studio.world.namespace}>
              <AppStateContext value={state}>
                <HiddenWithoutNetwork>
                  <Playtest />
                </HiddenWithoutNetwork>
              </AppStateContext>
            </CurrentNamespace.Context>
          </CurrentUser.Context>
        </APIAsyncParamContext>
      </AppVarsContext>,
    )
    await screen.press('Play')
    return onStart
  }
  /** Returns only after the game has ended. A busy hub may be as slow with a short game. */
  const answerLate: ExecuteFn = async (request) => {
    const { promise: over, resolve } = Promise.withResolvers<unknown>()
    const stops = [downloadManagerProxy.executeFinish(resolve), smartBuildManagerProxy.executeFinish(resolve)]
    const started = await actions.doExecute(request)
    await over
    stops.forEach((stop) => stop())
    return started
  }
  const hasNetwork = (isThere: boolean) =>
    state.setState(({ app }) => ({ app: { ...app, hasNoNetwork: !isThere } }))
  return { ...machine, build, play, answerLate, hasNetwork, leave: () => root.render(null) }
}

/** The real page also hides its content while there is no network. */
const HiddenWithoutNetwork = ({ children }: { children: ReactNode }) => (
  <Activity mode={useAppState().app.hasNoNetwork ? 'hidden' : 'visible'}>{children}</Activity>
)

/** A script line that runs on every system. */
const run = (source: string, ...words: string[]) =>
  `"${process.execPath}" -e '${source}' -- ${words.join(' ')}`

const closeWhenDone = async () => {
  await screen.press('Close')
  await vi.waitFor(() => expect(findAll('[role=dialog]')).toEqual([]))
}

test.each([{ smart: false }, { smart: true }])(
  'a build is played with a script before and one after it, smart: $smart',
  async ({ smart }) => {
    const { play, answerLate, byHand, build, gamesFolder } = await startPlaytest({ smart })
    const name = `Nightly-${build.id.slice(0, 5)}`
    const folder = makePath(gamesFolder, name)
    const before = 'fs.writeFileSync("before.txt", process.cwd()); console.log(...process.argv.slice(1))'
    const after = 'fs.writeFileSync("after.txt", process.argv.slice(1).join(" ")); process.exit(3)'
    const scripts = {
      pre_script: run(before, 'token', '${NIMBREL_HUB_TOKEN}', 'for', '${NIMBREL_GAME_ID}'),
      post_script: `${run(after, '${NIMBREL_SESSION_PROCESS_ID}', '${NIMBREL_GAME_ENTRYPOINT}')}\nnever`,
    }
    const onStart = await play(scripts, {}, answerLate)
    await screen.sees('Post script - Finished')
    await screen.sees('exit code: 3')
    // The dialog shows the script as the studio wrote it, without the member's token.
    await screen.sees('-- token ${NIMBREL_HUB_TOKEN} for ${NIMBREL_GAME_ID}')
    await screen.sees(`token \${NIMBREL_HUB_TOKEN} for ${build.content.gameId}`)
    const session = await sessionManagerProxy.safeGetSession()
    expect(document.body.textContent).not.toContain(session!.access_token)
    await screen.sees('Game - Finishedexit code: 0')
    await screen.sees('Comet starts')
    await screen.sees('environment: NIMBREL_HUB_SESSION_ID_ALIAS=')
    expect(document.body.textContent).not.toContain('never')
    expect(onStart).not.toHaveBeenCalled()

    await closeWhenDone()
    await vi.waitFor(() => expect(onStart).toHaveBeenCalledOnce())
    const [start] = onStart.mock.calls[0]!
    const { pid } = rightOrNull(start)!
    expect(await byHand.read(`${name}/before.txt`)).toBe(folder)
    expect(await byHand.read(`${name}/after.txt`)).toBe(
      `${pid} ${makePath(folder, build.content.entryPoint)}`,
    )
  },
)

test.each([{ smart: false }, { smart: true }])(
  "an abort ends the game, and the script after it doesn't run, smart: $smart",
  async ({ smart }) => {
    const { play } = await startPlaytest({ smart })
    await play(
      { pre_script: 'no-such-program --now', post_script: 'touch after.txt' },
      { launchArgument: '--stay' },
    )
    await screen.sees('Pre script - Finishedexit code: none')
    await screen.sees('Game - Running')
    await screen.press('Abort')
    await screen.sees('Game - Aborted')
    await screen.sees('Post script - Abortedexit code: none')
    await closeWhenDone()
  },
)

test("losing the network doesn't end a launch, but leaving the page does", async () => {
  const { play, hasNetwork, leave, studio } = await startPlaytest({ smart: true })
  const onStart = await play({ pre_script: 'true' }, { launchArgument: '--stay' })
  await screen.sees('Game - Running')
  await hasNetwork(false)
  // The page reloads the launch profile when it is shown again, and that may fail.
  studio.faults.next('GET *', { status: 404, body: 'No such build' })
  await hasNetwork(true)
  await vi.waitFor(() => expect(studio.requests.at(-1)?.status).toBe(404))
  await screen.sees('Game - Running')
  // Leaving the page must also work while it is hidden.
  await hasNetwork(false)
  leave()
  await vi.waitFor(() => expect(onStart).toHaveBeenCalledOnce())
})

test('an abort is shown at once, even if the game takes long to start', async () => {
  const { play } = await startPlaytest()
  const { promise, resolve } = Promise.withResolvers<Awaited<ReturnType<ExecuteFn>>>()
  const executeFn = vi.fn<ExecuteFn>(() => promise)
  await play({ post_script: 'true' }, {}, executeFn)
  await vi.waitFor(() => expect(executeFn).toHaveBeenCalledOnce())
  await screen.press('Abort')
  await screen.sees('Aborting...')
  resolve(right({ pid: undefined }))
  await closeWhenDone()
})

test('a missing game ends the launch, and an abort during the first script keeps the game from starting', async () => {
  const { play, byHand, build } = await startPlaytest()
  const folder = `Nightly-${build.id.slice(0, 5)}`
  const executeFn = vi.fn<ExecuteFn>()
  await play({ pre_script: run('setInterval(() => {}, 1000)') }, {}, executeFn)
  await screen.sees('Pre script - Running')
  await screen.press('Abort')
  await screen.sees('Game - Aborted')
  await closeWhenDone()
  expect(executeFn).not.toHaveBeenCalled()

  await byHand.remove(`${folder}/${build.content.entryPoint}`)
  const onStart = await play({
    post_script: run('console.log(process.argv[1])', '[${NIMBREL_SESSION_PROCESS_ID}]'),
  })
  await screen.sees('Game - Crashed')
  await screen.sees('[]')
  await closeWhenDone()
  await vi.waitFor(() => expect(onStart).toHaveBeenCalledWith(right({ pid: undefined })))
})

test('a launch profile that fails to load can be requested again, or the launch is closed', async () => {
  const { play, studio } = await startPlaytest({ smart: true })
  const refusal = { status: 404, body: 'No such build' }
  studio.faults.next('GET *', refusal)
  const onStart = await play({ pre_script: 'true' })
  await screen.sees('Client error: 404')
  studio.faults.next('GET *', refusal)
  await screen.press('Refresh')
  await screen.seesNot('Client error: 404')
  await screen.sees('Client error: 404')
  expect(findAll('[role=dialog] button').map(nameOf)).toEqual(['Close', 'Refresh'])
  await closeWhenDone()
  await vi.waitFor(() => expect(onStart).toHaveBeenCalledWith(right({ pid: undefined })))

  studio.faults.next('GET *', refusal)
  await play({ pre_script: 'true' })
  await screen.press('Refresh')
  await screen.sees('Game - Finishedexit code: 0')
  await closeWhenDone()
})
