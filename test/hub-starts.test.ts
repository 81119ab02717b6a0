import { expect, test } from 'vitest'

import { makeSyncObjectConsumer } from '../shared/bridge/client.ts'
import { AppVarsCodec, channelName } from '../shared/frame/app-vars.ts'
import { startTestHub } from './harness/hub.ts'
import { testPlatform } from './test-platform.ts'

test.each(['win32', 'darwin', 'linux'] as const)(
  'on %s the page reads the app variables',
  async (platform) => {
    const hub = await startTestHub({ platform, env: { NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING: '-4' } })
    const read = makeSyncObjectConsumer(hub.shell.connectPage(), channelName.appVars.provide)
    const appVars = read()
    expect(AppVarsCodec.is(appVars)).toBe(true)
    expect(appVars).toEqual(hub.hub.appVars)
    expect(hub.hub.appVars.vars).toMatchObject({
      APP_VERSION: '1.11.0',
      DIRECTIVE_ENABLE_VERBOSE_LOGGING: 0,
      NIMBREL_SDK_RELEASE_URL: 'http://127.0.0.1:9/release.json',
    })
    await hub.stop()
  },
)

test('the page can be told that it runs on another system, while the hub still uses the real one', async () => {
  const hub = await startTestHub({ buildVars: { PAGE_PLATFORM: 'darwin' } })
  expect(hub.hub.appVars.processInfo).toEqual({ platform: 'darwin', arch: 'x64' })
  expect(hub.hub.machine.platform).toBe(testPlatform)
  await hub.stop()
})
