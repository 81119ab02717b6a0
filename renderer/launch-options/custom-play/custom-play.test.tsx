import { expect, test, vi } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import { vantorOf } from '../../../studio/services/vantor.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { find } from '../../widgets/testing.tsx'
import { CustomPlayDialog } from './custom-play-dialog.tsx'
import type { CustomPlayParam } from './custom-play-dialog.tsx'

async function startPlayTest(
  options: CustomPlayParam['options'],
  defaultTrackLaunchArgs = '-track',
  ofBuild = Promise.resolve('-build'),
) {
  const { studio, clock, open, draw } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const onLaunch = vi.fn<CustomPlayParam['onLaunch']>()
  const onClose = vi.fn(() => draw(null))
  const openDialog = () =>
    open(
      <CustomPlayDialog
        namespace={studio.world.namespace}
        gameId={comet.id}
        trackId="track"
        versionId="version"
        platformId={7}
        defaultTrackLaunchArgs={defaultTrackLaunchArgs}
        fetchDefaultLaunchArgsFn={async () => right({ defaultLaunchArguments: await ofBuild })}
        param={{ options, onLaunch }}
        onClose={onClose}
      />,
      { as: ada },
    )
  return { studio, clock, comet, onLaunch, onClose, openDialog }
}

const check = (name: string) => vi.waitFor(() => find('[role=radio]:not(:disabled)', name).click())

test('own arguments are combined with those of the track as chosen, and can be kept for the next time', async () => {
  const { onLaunch, onClose, openDialog } = await startPlayTest({ isWithLaunchArgument: true })
  const page = await openDialog()
  await page.types('My launch arguments', '-mine')
  await page.sees('Run -mine')
  find('[role=checkbox]').click()
  await check('Append my launch arguments after track/build launch arguments')
  await page.sees('Run -track -mine')
  await page.press('Launch')
  const start = { launchArgument: '-track -mine', additionalEnvVars: {} }
  await vi.waitFor(() => expect(onLaunch.mock.calls).toEqual([[start]]))
  expect(onClose).toHaveBeenCalledOnce()

  await openDialog()
  await page.sees('Run -track -mine')
  await page.types('My launch arguments', '-other')
  await check('Prepend my launch arguments before track/build launch arguments')
  await page.sees('Run -other -track')
  await page.types('My launch arguments', '')
  await page.press('Launch')
  await vi.waitFor(() => expect(onLaunch).toHaveBeenLastCalledWith({ ...start, launchArgument: '' }))
})

test('without input from the member, a build starts with its own arguments', async () => {
  const { onLaunch, openDialog } = await startPlayTest({ isWithLaunchArgument: true }, '')
  const page = await openDialog()
  await vi.waitFor(() => expect(find('input').getAttribute('value')).toBe('-build'))
  await page.press('Launch')
  await vi.waitFor(() =>
    expect(onLaunch).toHaveBeenCalledWith({ launchArgument: '-build', additionalEnvVars: {} }),
  )
})

test('"Launch" waits until the arguments of the build are loaded, unless the member cancels', async () => {
  const ofBuild = Promise.withResolvers<string>()
  const { onLaunch, openDialog } = await startPlayTest({ isWithLaunchArgument: true }, '', ofBuild.promise)
  const page = await openDialog()
  await page.press('Launch')
  await page.press('Cancel')
  await openDialog()
  await page.press('Launch')
  ofBuild.resolve('-late')
  await vi.waitFor(() => expect(onLaunch).toHaveBeenCalled())
  expect(onLaunch.mock.calls).toEqual([[{ launchArgument: '-late', additionalEnvVars: {} }]])
})

const withAccount = { isWithTarvexAccount: true, enableLaunchWithTXCloudAccount: true }

test('a game starts with a test account only if its login works', async () => {
  const { studio, clock, comet, onLaunch, openDialog } = await startPlayTest(withAccount)
  const vantor = vantorOf(studio.world)
  const { namespace } = studio.world
  const settings = { base_url: '', client_id: 'c', client_secret: 's', publisher_namespace: 'p' }
  vantor.namespaceClients.set(namespace, { ...settings, namespace })
  const client = { client_id: 'c', redirect_url: '', game_id: comet.id, game_namespace: 'comet' }
  vantor.gameClients.set(comet.id, client)

  const page = await openDialog()
  await check('Use PWX account')
  await page.press('+ Add New')
  await page.types('*Email', 'tester@vantor.example')
  await page.types('*Password', 'wrong')
  await page.press('Validate')
  await page.sees('Invalid email or password')
  expect(studio.requests.filter(({ path }) => path.endsWith('/login'))).toHaveLength(1)
  await page.types('*Password', 'test')
  studio.faults.next('POST *login', { delayMs: 1000 })
  await page.press('Validate')
  // A password typed now would be saved without a check.
  await vi.waitFor(() => expect(find('input[type=password]').matches(':disabled')).toBe(true))
  await vi.waitFor(() => expect(clock.pending()).toBeGreaterThan(0))
  await page.seesNot('Validation success')
  await clock.advance(1000)
  await page.sees('Validation success')
  await page.press('Save')
  await page.press('Use')

  vantor.players[0]!.password = 'changed'
  await page.press('Launch')
  await vi.waitFor(() => find('[title="Invalid email or password"]'))
  expect(onLaunch).not.toHaveBeenCalled()

  vantor.players[0]!.password = 'test'
  await page.press('Launch')
  await vi.waitFor(() => expect(onLaunch).toHaveBeenCalledOnce())
  expect(onLaunch.mock.calls[0]![0]).toEqual({
    launchArgument: '-build',
    additionalEnvVars: { VANTOR_AUTHORIZATION_CODE: expect.stringMatching(/./) },
  })
})

test("a studio that the platform doesn't know can't use test accounts", async () => {
  const { openDialog } = await startPlayTest(withAccount)
  const page = await openDialog()
  await page.sees('Contact your Admin to set up PWX Service integration')
  expect(find('[role=radio]', 'Use PWX account').matches(':disabled')).toBe(true)
})
