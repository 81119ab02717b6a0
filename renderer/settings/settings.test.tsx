import { mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test, vi } from 'vitest'

import { LOCAL_BLOCKS_CACHE_SIGNATURE } from '../../shared/api/local-blocks-cache/local-blocks-cache.ts'
import type { AppSetting, McpServerSetting } from '../../shared/frame/settings.ts'
import { offerUpdate } from '../../studio/services/hub-updates.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import type { TestHubOptions } from '../../test/harness/hub.ts'
import { startLoopbackServer } from '../../test/loopback-server.ts'
import {
  autostartManagerRendererProxy,
  downloadInstallationDirectoriesProxy,
  smartBuildManagerProxy,
} from '../foundation/proxies/proxies.ts'
import { changeAppSetting, getAppSetting } from '../foundation/state/state.ts'
import { LocalBlocksCacheRoot } from '../installation-orchestration/automation/automation.ts'
import { makePath } from '../installation-orchestration/installation-orchestration.ts'
import { SelfUpdateGate } from '../page-shell/self-update/self-update-gate.tsx'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { find, findAll } from '../widgets/testing.tsx'
import { SettingDialog } from './setting-modal.tsx'

async function startSettings(options?: TestHubOptions) {
  const { studio, open, ...main } = await startScreenTest(options)
  const ada = studio.world.member('Ada Brandt', 'admin')
  tenantOf(studio.world).defaultUserFlags = { kelvo_ai_assistant: true }
  return {
    ...main,
    studio,
    async openTab(tab: string) {
      const page = await open(<SettingDialog onClose={() => {}} />, {
        as: ada,
        gates: [SelfUpdateGate],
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

test('settings survive a restart', async () => {
  const { openTab, shell, stored, restart } = await startSettings()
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
  shell.answers.openDialog.push(['/games'])
  await general.press('Browse')
  await general.sees('/games')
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
  expect(await downloadInstallationDirectoriesProxy.getDefaultDirectoryId()).toBe('/games')
})

test('the log for support is opened in its folder', async () => {
  const { openTab, shell } = await startSettings()
  const page = await openTab('General')
  await page.press('Get Log')
  const [log] = await vi.waitFor(() => {
    const shown = shell.recorded('showInFolder')
    expect(shown).toHaveLength(1)
    return shown
  }, 60_000)
  expect(log).toContain('Kelvo-Hub-log')
  expect((await stat(String(log))).size).toBeGreaterThan(0)
})

test('an update that is ready is offered, and marked if automatic updates are off', async () => {
  const { studio, openTab } = await startSettings({ platform: 'win32' })
  await changeAppSetting({ enableHubAutoUpdate: false })
  offerUpdate(studio.world, '1.12.0')
  const page = await openTab('About')
  await page.sees('Update available (1.12.0)')
  const marks = () => findAll('[role=img]', 'New update available').length
  expect(marks()).toBe(1)
  // This fails, because the test's environment has no LocalAppData folder to install to.
  await page.press('Update')
  await page.sees('The update could not be installed')
  await page.press('General')
  await page.press('Automatically check for updates when Kelvo Hub is launched')
  await vi.waitFor(() => expect(marks()).toBe(0))
})

const leave = (field: HTMLElement) => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))

test('a speed limit is saved if it is high enough, and switched off if none was entered', async () => {
  const { openTab, stored, close } = await startSettings()
  const page = await openTab('Downloads')
  await page.press('Limit download speed')
  await page.types('Limit', '1000')
  await page.seesNot('Limit cannot be less than 1000 KB/s')
  await page.types('Limit', '')
  await page.sees('Limit cannot be less than 1000 KB/s')
  await page.types('Limit', '999')
  await page.sees('Limit cannot be less than 1000 KB/s')
  leave(await page.find('Limit'))
  await page.types('Limit', '12a')
  leave(await page.find('Limit'))
  await stored({
    speedSetting: { type: 'set', limitFromInput: 0, limitUnit: 'KB/s', computedLimitValueInKB: 0 },
  })

  // A change of the unit applies at once.
  await page.press('KB/s')
  await page.press('MB/s')
  await page.sees('Limit bandwidth to 999 MB/s is saved sucessfully')
  await page.types('Limit', '5')
  leave(await page.find('Limit'))
  await close()
  const limit = { type: 'set', limitFromInput: 5, limitUnit: 'MB/s', computedLimitValueInKB: 5000 } as const
  await stored({ speedSetting: limit })

  const again = await openTab('Downloads')
  expect(await again.find('Limit')).toHaveProperty('value', '5')
  await again.press('Limit download speed')
  await again.sees('Download speed limit is set to unlimited.')
  await again.press('Limit download speed')
  await stored({
    speedSetting: { ...limit, limitFromInput: 0, limitUnit: 'KB/s', computedLimitValueInKB: 0 },
  })
  await close()
  await stored({ speedSetting: { type: 'not_set' } })
})

test('a cache address is saved once a blocks cache answers there', async () => {
  const { openTab, restart } = await startSettings()
  const near = await startLoopbackServer(({ path: asked }) =>
    asked === '/cache/healthz' ? { body: LOCAL_BLOCKS_CACHE_SIGNATURE } : { status: 404 },
  )
  onTestFinished(() => near.close())
  const page = await openTab('Downloads')
  await page.sees('(not set)')
  await page.press('Change')
  await page.types('Local proxy cache URL', near.url)
  await page.sees('Please verify the new URL first.')
  await page.press('Verify')
  await page.sees('Received 404 from the server')
  await page.types('Local proxy cache URL', `${near.url}/cache`)
  await page.press('Verify')
  await page.seesNot('Cancel')
  await restart()
  await openTab('Downloads')
  await page.sees(`${near.url}/cache`)
})

test("the cache moves into a folder of its own, and clearing it keeps the member's other files", async () => {
  const { openTab, shell, stored, restart } = await startSettings()
  const before = await smartBuildManagerProxy.getLocalCacheDirectory()
  await mkdir(before, { recursive: true })
  await writeFile(`${before}/block`, '12345')
  const pictures = before.replace(/local-cache$/, 'pictures')
  await mkdir(pictures)
  await writeFile(`${pictures}/holiday.jpg`, 'mine')

  const page = await openTab('Smart Builds')
  await page.sees(before)
  shell.answers.openDialog.push([pictures])
  await page.press('Browse')
  await page.sees('Moving Smart build cache files')
  const moved = makePath(pictures, 'kelvo-hub-cache')
  await page.sees(moved)
  expect(await readdir(moved)).toEqual(['block'])

  await page.press('Limit Cache Storage')
  await page.types('Maximum size', '1.5')
  await page.types('Maximum size', '-2')
  await page.types('Hour', '11')
  await page.types('Minute', '45')
  const limit = {
    selectedOption: 'maximum-size',
    maximumSize: 1_610_612_736,
    scheduleTime: { hour: '11', minute: '45', period: 'AM' },
  } as const
  await stored({ smartBuildSchedulePurgeManagement: limit })
  await restart()
  expect(await smartBuildManagerProxy.getLocalCacheDirectory()).toBe(moved)
  await stored({ smartBuildSchedulePurgeManagement: limit })

  const again = await openTab('Smart Builds')
  await again.press('Clear cache')
  await again.press('Clear Cache')
  await again.sees('Clear cache was completed successfully')
  await again.seesNot('Clearing Smart Builds cache files...')
  expect(await readdir(pictures, { recursive: true })).toEqual(['holiday.jpg', 'kelvo-hub-cache'])

  await rm(moved, { recursive: true })
  await writeFile(moved, 'a file where the folder should be')
  await again.press('Clear cache')
  await again.press('Clear Cache')
  await again.sees('The local cache could not be cleared')
})

/** Records the calls to the assistant, and can make the settings fail to save. */
function watchCalls() {
  const real = window.hubShell!
  const told: string[] = []
  let isDiskFull = false
  window.hubShell = {
    ...real,
    async invoke(name, value) {
      const operation = name.split('/').at(-1)!
      if (isDiskFull && operation === 'savePersistentNamedStateAsync') throw new Error('The disk is full')
      if (!name.includes('/module/ai/')) return real.invoke(name, value)
      const server = value as McpServerSetting | string
      if (operation === 'getMCPServerStatus') {
        return { mcp_server_id: (server as McpServerSetting).id, status: 'CONNECTED' }
      }
      told.push(`${operation} ${typeof server === 'string' ? 'by id' : server.name}`)
      return null
    },
  }
  return { told, fillDisk: (isFull: boolean) => void (isDiskFull = isFull) }
}

test('the assistant learns of a server, and of each change to it, only after it is stored', async () => {
  const { openTab, stored } = await startSettings()
  const { told, fillDisk } = watchCalls()
  const hears = (...calls: string[]) =>
    vi.waitFor(() => expect(told.splice(0, calls.length)).toEqual(calls), { timeout: 60_000 })
  const page = await openTab('AI Assistant')
  await page.press('Add MCP Server')
  await page.types('Name*', 'Assets')
  await page.types('Command*', 'node')
  find('[role=radio]', 'Streamable HTTP').click()
  await page.types('Server URL*', 'http://10.0.0.7/mcp')
  await page.types('Key', 'Authorization')
  await page.types('Value', 'Bearer 1234')
  await page.press('+ Add')
  fillDisk(true)
  await page.press('Save')
  await page.sees('The application settings could not be saved')
  expect(told).toEqual([])
  fillDisk(false)
  await page.press('Save')
  await hears('addMCPServer Assets', 'connectMCPServer Assets')
  const server = {
    name: 'Assets',
    transportType: 'http',
    isEnabled: true,
    command: 'node',
    serverUrl: 'http://10.0.0.7/mcp',
    headers: [{ key: 'Authorization', value: 'Bearer 1234' }],
  } as const
  await stored({ mcpServers: [expect.objectContaining(server)] })
  await page.sees('HTTP | CONNECTED')
  await page.seesNot('Bearer 1234')

  await page.press('Edit')
  await page.types('Name*', 'Asset index')
  await page.press('Save')
  await hears(
    'disconnectMCPServer Assets',
    'removeMCPServer by id',
    'addMCPServer Asset index',
    'connectMCPServer Asset index',
  )
  await page.press('Asset index')
  await page.sees('HTTP | DISCONNECTED')
  await hears('disconnectMCPServer Asset index', 'removeMCPServer by id')
  await stored({
    mcpServers: [expect.objectContaining({ ...server, name: 'Asset index', isEnabled: false })],
  })
  await page.press('Delete')
  await page.sees('Are you sure you want to delete "Asset index" MCP server?')
  find('[role=dialog] footer button', 'Delete').click()
  await stored({ mcpServers: [] })
  expect(told).toEqual([])
})

test('members see only their own servers and those that an older hub stored without an owner', async () => {
  const { openTab, stored, studio } = await startSettings()
  const server = { name: 'Assets', transportType: 'stdio', isEnabled: false } as const
  const ofBob = { ...server, id: '1', name: "Bob's", userId: 'bob' }
  await changeAppSetting({ mcpServers: [ofBob, { ...server, id: '2' }] })
  const page = await openTab('AI Assistant')
  await page.sees('Assets')
  await page.seesNot("Bob's")
  const userId = studio.world.members[0]!.userId
  await stored({ mcpServers: [ofBob, { ...server, id: '2', userId }] })
})
