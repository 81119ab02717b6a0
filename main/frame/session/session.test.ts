import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect, test } from 'vitest'

import { anything } from '../../../shared/core/codec.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import { operation } from '../../../shared/api/operation/operation.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import { startLoopbackServer } from '../../../test/loopback-server.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import { makeServices } from '../hub.ts'
import type { Hub } from '../hub.ts'
import { backendAccess, sessionFeature, sessionManager } from './session.ts'

const payload = Buffer.from(JSON.stringify({ iat: 1, exp: 4_000_000_000 })).toString('base64url')
const session = SessionHelper.intoDestructured({
  access_token: `head.${payload}.sign`,
  refresh_token: 'refresh',
  namespace: 'studio',
  user_id: 'ada',
  roles: [],
  expires_in: 1,
  client_id: 'hub',
})!

async function startFeature(folder: string, baseUrl: string) {
  const shell = memoryShell({ userData: folder })
  const bridge = makeMainBridge(shell.channel)
  const services = makeServices()
  services.provide(dataDirPaths, { getUserDataDir: () => folder } as never)
  sessionFeature.channels?.forEach(bridge.declare)
  await sessionFeature.start({
    ...services,
    shell,
    bridge,
    machine: { clock: systemClock, fetch: globalThis.fetch },
    appVars: { vars: { NIMBREL_BASE_URL: baseUrl } },
    onStop: () => () => {},
  } as unknown as Hub)
  await shell.createWindow({ show: false, background: '' }).load()
  const page = makePageClient(shell.connectPage())
  return { page, use: services.use, stop: () => services.use(sessionManager).stop() }
}

test('a member signs in on the page, stays signed in after a restart, and signs out', async () => {
  const folder = await mkdtemp(path.join(tmpdir(), 'session-feature-'))
  const server = await startLoopbackServer(() => ({ body: {} }))
  const { setSession, safeGetSession, clearSession, onSessionChange } = SessionManagerChannels

  const first = await startFeature(folder, server.url)
  expect(await first.page.ask(safeGetSession, null)).toBeNull()
  const changes = first.page.hear(onSessionChange)
  expect(await first.page.ask(setSession, session)).toEqual(session)
  expect(await changes.until()).toEqual(session)
  await first.stop()

  const second = await startFeature(folder, server.url)
  expect(await second.page.ask(safeGetSession, null)).toEqual(session)
  const fetchThings = operation('GET things', anything)
  await APIParamCall.call(second.use(backendAccess), fetchThings, {})
  expect(server.requests[0]?.headers.authorization).toBe(`Bearer ${session.access_token}`)

  const end = second.page.hear(onSessionChange)
  await second.page.ask(clearSession, null)
  await expect.poll(() => end.all).toEqual([null])
  await second.stop()
  expect(await readdir(path.join(folder, 'persist'))).toEqual([])
  await expect.poll(() => server.requests.slice(1).map(({ body }) => body)).toHaveLength(2)
  await server.close()
  await rm(folder, { recursive: true })
})

test('a member whose tokens the backend refuses to renew is signed out, and the page is notified', async () => {
  const folder = await mkdtemp(path.join(tmpdir(), 'session-feature-'))
  const server = await startLoopbackServer(() => ({ status: 400 }))
  const { page, stop } = await startFeature(folder, server.url)
  await page.ask(SessionManagerChannels.setSession, session)
  const reason = page.hear(SessionManagerChannels.onForcedLogout)
  await page.ask(SessionManagerChannels.refreshSession, null)
  expect(await reason.until()).toBeNull()
  expect(await page.ask(SessionManagerChannels.safeGetSession, null)).toBeNull()
  await stop()
  await server.close()
  await rm(folder, { recursive: true })
})
