import { expect, test, vi } from 'vitest'

import type { AppSetting } from '../../shared/frame/settings.ts'
import { autostartManagerRendererProxy } from '../foundation/proxies/proxies.ts'
import { getAppSetting } from '../foundation/state/state.ts'
import { LocalBlocksCacheRoot } from '../installation-orchestration/automation/automation.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { SettingDialog } from './setting-modal.tsx'

async function startSettings() {
  const { studio, open, ...main } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  return {
    ...main,
    async openTab(tab: string) {
      const page = await open(<SettingDialog onClose={() => {}} />, {
        as: ada,
        providers: [LocalBlocksCacheRoot],
      })
      await page.press(tab)
      return page
    },
    close: () => open(<p>Closed</p>, { as: ada }),
    stored: (settings: Partial<AppSetting>) =>
      vi.waitFor(async () => expect(await getAppSetting()).toMatchObject(settings), { timeout: 60_000 }),
  }
}

test('what a member switches holds after a restart', async () => {
  const { openTab, stored, restart } = await startSettings()
  const general = await openTab('General')
  for (const name of [
    'MMM/DD/YYYY,  example: Apr 13 2022',
    'Auto-Redeploy PlayStation Build',
    'Launch Kelvo Hub automatically when Windows starts',
    'Automatically check for updates when Kelvo Hub is launched',
  ]) {
    await general.press(name)
  }
  await general.sees('Application settings updated')
  await general.press('Downloads')
  for (const name of [
    'Enable automatic build update for all subscribed channels',
    'Enable automatic build update while playing',
    'Enable automatic build update for all games',
    'Delete entire folder during uninstall',
  ]) {
    await general.press(name)
  }
  await general.press('Smart Builds')
  await general.press('Low Priority')
  const chosen = {
    preferredDateFormat: 'UK',
    autoRedeployPlaystation: true,
    autoStartNimbrelOnWinStart: false,
    enableHubAutoUpdate: false,
    autoUpdateDownloadChannel: false,
    autoUpdateDownloadWhilePlaying: true,
    autoUpdateDownloadAllGames: false,
    deleteEntireFolderOnUninstall: true,
    smartBuildDownloadPriority: 'low',
  } as const
  await stored(chosen)
  expect(await autostartManagerRendererProxy.isEnabled()).toBe(false)
  await restart()
  await stored(chosen)
})
