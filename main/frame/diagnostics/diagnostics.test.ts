import { existsSync } from 'node:fs'
import { appendFile, mkdir, readdir, readFile, utimes, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test } from 'vitest'

import { DiagnosticLogChannels } from '../../../shared/frame/diagnostic-log.ts'
import { SupportBundleChannels } from '../../../shared/frame/support-bundles.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { startLoopbackServer } from '../../../test/loopback-server.ts'
import { readZip } from '../../../test/read-zip.ts'
import { writeProgram } from '../../../test/tools/place-program.ts'
import { recordedArguments, placeRecordingProgram } from '../../../test/tools/updater/recording-program.ts'
import { supportBundles } from './diagnostics.ts'

let hub: TestHub
beforeEach(async () => {
  hub = await startTestHub()
})
afterEach(() => hub.stop())

const inUserData = (...names: string[]) => path.join(hub.hub.userDataDir, ...names)
const HOUR_MS = 3_600_000

async function write(file: string, text = 'x', hoursOld = 0): Promise<void> {
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, text)
  const time = new Date(Date.now() - hoursOld * HOUR_MS)
  await utimes(file, time, time)
}

describe('the diagnostic log', () => {
  const initiate = (id: string) => hub.page.ask(DiagnosticLogChannels.initiateLog, id)
  const note = (text: string) => hub.page.ask(DiagnosticLogChannels.writeLog, text)
  const currentId = () => hub.page.ask(DiagnosticLogChannels.getCurrentDSID, null)

  test('writes notes into the file of the current session', async () => {
    await note('lost')
    expect(await currentId()).toBeNull()
    expect(await initiate('abc')).toBe(true)
    await note('hello')
    expect(await initiate('def')).toBe(true)
    await note('again')
    expect(await readFile(inUserData('log', 'abc.txt'), 'utf8')).toMatch(/^\[\d{4}(_\d+){6}\]: hello\n$/)

    expect(await initiate('../persist/setting')).toBe(false)
    await mkdir(inUserData('log', 'ghi.txt'))
    expect(await initiate('ghi')).toBe(false)
    expect(await currentId()).toBe('def')
  })

  test.each([
    ['win32', 'systeminfo'],
    ['darwin', 'system_profiler'],
  ] as const)('describes the hardware with the tool of %s', async (platform, tool) => {
    const report = () => hub.page.ask(DiagnosticLogChannels.getPassiveDiagnostic, null)
    const tools = path.join(hub.folder, 'tools')
    await writeProgram(path.join(tools, 'chcp'), "console.log('Aktive Codepage: 850.')")
    // Most Windows consoles do not use UTF-8.
    const encoding = platform === 'win32' ? 'latin1' : 'utf8'
    const model = platform === 'win32' ? 'Ger\x84t' : 'Gerät'
    const text = JSON.stringify(`\n ${model}  X \n8 cores\n`)
    await writeProgram(path.join(tools, tool), `process.stdout.write(${text}, '${encoding}')`)
    await hub.restart({ platform, env: { PATH: tools } })
    expect(await report()).toEqual({
      hardware_data: { systeminfo: 'Gerät  X \n8 cores' },
      operating_system_data: {},
      browser_data: {},
    })
    await hub.restart({ platform, env: { PATH: '' } })
    expect((await report()).hardware_data.systeminfo).toContain('ENOENT')
  })
})

describe('a support bundle', () => {
  const zip = async (changes = {}) => {
    const logDir = inUserData('log')
    const file = await hub.hub
      .use(supportBundles)
      .zipFiles({ outputName: 'support', logDir, filePaths: [], ...changes })
    expect(path.dirname(path.dirname(file))).toBe(logDir)
    return readZip(file)
  }

  test('holds recent logs, the fixed ones only on request, and neither those of the assistant nor earlier bundles', async () => {
    await write(inUserData('log', 'main.log'))
    await write(inUserData('log', 'ai-assistant.log'))
    await write(inUserData('log', 'ai-assistant.old.log'))
    await write(inUserData('log', 'day-old.log'), 'old', 25)
    await write(inUserData('log', 'new.log'), 'new', 23)
    const entries = await zip()
    expect(entries).toMatchObject({ 'new.log': 'new' })
    for (const name of ['main.log', 'ai-assistant.log', 'ai-assistant.old.log', 'day-old.log']) {
      expect(entries).not.toHaveProperty([name])
    }
    const wider = await zip({ logAgeInDays: 2, isZipScopedLogs: true, outputName: '../../out' })
    expect(wider).toMatchObject({ 'day-old.log': 'old', 'main.log': expect.any(String) })
    expect(Object.keys(wider).filter((name) => name.endsWith('.zip'))).toEqual([])
  })

  test('holds the stores except those with secrets', async () => {
    const secret = 'top-secret'
    await write(inUserData('persist', 'user-session'), secret)
    await write(inUserData('persist', 'user-session.12ab.tmp'), secret)
    await write(inUserData('persist', 'setting'), `{"mcpServers":[{"envVars":"${secret}"}]}`)
    await write(inUserData('persist', 'setting.unusable'), secret)
    await write(inUserData('persist', 'TXCloudAccountStorageServiceV2', 'user', 'space'), secret)
    await write(inUserData('persist', 'ai-chat-history'), secret)
    await write(inUserData('persist', 'local-device-group'), 'groups')
    await write(inUserData('persist', 'pages', 'setting'), 'of a page')
    await write(inUserData('app-storage', 'appdata', 'download-manager', 'dbcontrol.json'), '{}')
    const entries = await zip({ isZipAppData: true })
    expect(entries).toMatchObject({
      'persist/local-device-group': 'groups',
      'persist/pages/setting': 'of a page',
      'appdata/download-manager/dbcontrol.json': '{}',
    })
    expect(JSON.stringify(entries)).not.toContain(secret)
    expect(Object.keys(entries).filter((name) => /session|persist\/setting|Cloud/.test(name))).toEqual([])

    const stores = await hub.hub
      .use(supportBundles)
      .zipLocalDb({ productName: 'Kelvo Hub', outputFolder: hub.folder, error: 'it broke' })
    expect(JSON.stringify(await readZip(stores))).toMatch(/persist\/local-device-group.*error-\d+.*it broke/)
  })

  test('holds chosen files, texts and the logs of the command-line tool, and skips missing files', async () => {
    const home = path.join(hub.folder, 'home', '.nimbrel')
    await write(path.join(home, 'logs', 'today.log'), 'today')
    await write(path.join(home, 'logs', 'old.log'), 'old', 30)
    await write(path.join(hub.folder, 'game', 'a.manifest'), 'manifest')
    const filePaths = ['a.manifest', 'gone'].map((name) => path.join(hub.folder, 'game', name))
    const entries = await zip({
      filePaths,
      additionalData: 'more token=abc',
      tracert: '',
      withSmartBuildLog: true,
    })
    expect(entries).toMatchObject({
      'a.manifest': 'manifest',
      'additionalData.txt': expect.not.stringContaining('abc'),
      'smartbuild/logs/today.log': 'today',
    })
    for (const name of ['gone', 'tracert.log', 'smartbuild/logs/old.log']) {
      expect(entries).not.toHaveProperty([name])
    }
  })

  test('holds the logs of the command-line tool without their secrets', async () => {
    const log = path.join(hub.folder, 'home', '.nimbrel', 'logs', 'run.log')
    // Long enough to be read in several pieces, which may end within a line.
    const line = 'Started für "Comet" with --token tok-1 --encryption-key=key-2'
    await write(log, `${line}\n`.repeat(5000) + line)
    const text = (await zip({ withSmartBuildLog: true }))['smartbuild/logs/run.log']!
    expect(text).not.toMatch(/tok-1|key-2/)
    expect(text.match(/^Started für "Comet" with --token \S+ --encryption-key=\S+$/gm)).toHaveLength(5001)
  })

  test('is complete even if a log grows while it is read', async () => {
    const log = inUserData('log', 'growing.log')
    await write(log, 'line\n'.repeat(400_000))
    let isDone = false
    const growth = (async () => {
      while (!isDone) await appendFile(log, 'line\n'.repeat(1000))
    })()
    const entries = await zip()
    isDone = true
    await growth
    expect(entries['growing.log']!.length).toBeGreaterThanOrEqual(2_000_000)
  })

  test('has its own file even if another one is requested at the same moment', async () => {
    const bundles = await Promise.all(['a', 'b', 'c'].map((additionalData) => zip({ additionalData })))
    expect(bundles.map((entries) => entries['additionalData.txt'])).toEqual(['a', 'b', 'c'])
  })

  test('is the only file that the page can send or remove, and a failure does not reveal the signed address', async () => {
    const server = await startLoopbackServer(({ body }) => ({ status: body === 'refused' ? 403 : 200 }))
    const uploadUrls = [`${server.url}/bundle?signature=abc`]
    const own = inUserData('log', 'support-1', 'support-1.zip')
    const foreign = path.join(hub.folder, 'letter')
    await write(own, 'refused')
    await write(foreign)
    const upload = (file: string) => hub.page.ask(SupportBundleChannels.upload, { file, uploadUrls })
    const refusal = await upload(own)
    expect(refusal).toMatchObject({ left: { load: { sign: 'FetchErrorWithResponse' } } })
    expect(JSON.stringify(refusal)).not.toContain('abc')
    expect(await upload(foreign)).toHaveProperty('left')
    expect(server.requests).toHaveLength(1)
    for (const file of [own, foreign]) await hub.page.ask(SupportBundleChannels.remove, file).catch(() => {})
    expect([existsSync(path.dirname(own)), existsSync(foreign)]).toEqual([false, true])
    await server.close()
  })

  test('resolves to a path even if it cannot be written', async () => {
    await write(path.join(hub.folder, 'blocked'))
    const logDir = path.join(hub.folder, 'blocked')
    const file = await hub.hub.use(supportBundles).zipFiles({ outputName: 'x', logDir, filePaths: [] })
    expect(file).toContain(path.join('blocked', 'x-'))
    expect(await readdir(hub.folder)).toContain('blocked')
  })
})

test('the route to a server is traced by its host name only', async () => {
  const tool = path.join(hub.folder, 'tools', 'tracert')
  expect(await hub.hub.use(supportBundles).getTracert('https://cdn.example/')).toBeUndefined()
  await placeRecordingProgram(tool)
  await hub.restart({ env: { PATH: path.dirname(tool) } })
  expect(await hub.hub.use(supportBundles).getTracert('https://cdn.example/')).toBe('')
  expect(await recordedArguments(tool)).toEqual(['cdn.example'])
})
