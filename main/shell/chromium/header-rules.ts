import { createHash } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { HeaderRule } from '../shell.ts'
import { PAGE_HOST, PAGE_ORIGIN } from './page-address.ts'
import type { DevToolsPipe } from './pipe.ts'
import { attachTo, type DevToolsSession, openSession } from './session.ts'
import { waitForTarget } from './targets.ts'

const MANIFEST = {
  manifest_version: 3,
  name: 'Hub headers',
  version: '1',
  permissions: ['declarativeNetRequestWithHostAccess'],
  host_permissions: ['<all_urls>'],
  background: { service_worker: 'worker.js' },
}

const WORKER = `console.log('ready')`

/** Overrides the CORS headers of servers, so that the page can read every reply and send a Bearer header. */
const PAGE_MAY_READ = {
  'access-control-allow-origin': PAGE_ORIGIN,
  'access-control-expose-headers': '*',
  'access-control-allow-headers': 'authorization,content-type,*',
  'access-control-allow-methods': 'GET,HEAD,POST,PUT,PATCH,DELETE',
  // Saves the preflight before a repeated request. Browsers cache it for two hours at most.
  'access-control-max-age': '7200',
}

export interface HeaderRules {
  set(rules: readonly HeaderRule[]): Promise<void>
}

/**
 * Only an extension can change all headers, including those of WebSockets and preflights. We load it only once, since
 * a second load of the same folder hangs, and stay attached to its worker, since the browser stops an idle one.
 */
export async function loadHeaderRules(pipe: DevToolsPipe, userData: string): Promise<HeaderRules> {
  // The browser's profile caches the worker's script by folder name, so a changed script needs a new folder.
  const version = createHash('sha256').update(WORKER).digest('hex').slice(0, 8)
  const folder = join(userData, `header-rules-${version}`)
  await mkdir(folder, { recursive: true })
  await writeFile(join(folder, 'manifest.json'), JSON.stringify(MANIFEST))
  await writeFile(join(folder, 'worker.js'), WORKER)
  const { id } = await openSession(pipe).send('Extensions.loadUnpacked', { path: folder })
  const isWorker = (target: { type: string; url: string }) =>
    target.type === 'service_worker' && target.url.includes(id)
  const worker = await attachTo(pipe, (await waitForTarget(pipe, isWorker)).targetId)
  await waitForScript(worker)
  let ruleCount = 0

  async function set(rules: readonly HeaderRule[]): Promise<void> {
    const addRules = [pageMayRead(), ...rules.map(requestRule)]
    const removeRuleIds = Array.from({ length: ruleCount }, (_, index) => index + 1)
    ruleCount = addRules.length
    const change = JSON.stringify({ addRules, removeRuleIds })
    const { exceptionDetails } = await worker.send('Runtime.evaluate', {
      expression: `chrome.declarativeNetRequest.updateSessionRules(${change})`,
      awaitPromise: true,
    })
    if (exceptionDetails) {
      throw new Error(`Header rules: ${exceptionDetails.exception?.description ?? exceptionDetails.text}`)
    }
  }

  return { set }
}

/** The worker's extension functions are missing at first, but they exist when its own script runs. */
async function waitForScript(worker: DevToolsSession): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  // The browser repeats messages that were logged before we attached.
  const stop = worker.on('Runtime.consoleAPICalled', () => resolve())
  await worker.send('Runtime.enable')
  await promise
  stop()
}

function pageMayRead(): object {
  return {
    id: 1,
    action: { type: 'modifyHeaders', responseHeaders: settingHeaders(PAGE_MAY_READ) },
    condition: { initiatorDomains: [PAGE_HOST], excludedRequestDomains: [PAGE_HOST] },
  }
}

function requestRule({ urlPrefix, set }: HeaderRule, index: number): object {
  return {
    id: index + 2,
    action: { type: 'modifyHeaders', requestHeaders: settingHeaders(set) },
    condition: {
      initiatorDomains: [PAGE_HOST],
      urlFilter: `|${urlPrefix}`,
      resourceTypes: ['websocket', 'xmlhttprequest'],
    },
  }
}

function settingHeaders(headers: Record<string, string>): object[] {
  return Object.entries(headers).map(([header, value]) => ({ header, operation: 'set', value }))
}
