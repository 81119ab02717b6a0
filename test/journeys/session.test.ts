/** A member's session from the sign-in to the sign-out, with a restart and more than an hour without a network. */
import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { intoAPIParamURLs } from '../../shared/frame/app-vars.ts'
import { NimbrelProtocolChannels } from '../../shared/frame/links.ts'
import { SessionManagerChannels } from '../../shared/session/channels.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import type { SessionWithClientIdDestructured } from '../../shared/session/session.ts'
import { requestTokenFromAuthorization } from '../../shared/session/token-client.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { manualClock } from '../clock.ts'
import type { ManualClock } from '../clock.ts'
import { startTestHub } from '../harness/hub.ts'
import type { TestHub } from '../harness/hub.ts'

const MINUTE = 60_000
const VERIFIER = 'a-verifier-that-only-the-hub-knows'
const { clearSession, onSessionChange, safeGetSession, setSession } = SessionManagerChannels

let clock: ManualClock
let studio: Studio
let hub: TestHub
let isOnline: boolean

beforeEach(async () => {
  // The output still goes to the hub's own log.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  clock = manualClock()
  studio = await startStudio({ clock })
  studio.world.member('Ada Brandt', 'admin')
  isOnline = true
  hub = await startTestHub({
    clock,
    studio: { buildVars: studio.hubVars },
    fetch: (url, options) => (isOnline ? fetch(url, options) : Promise.reject(new TypeError('fetch failed'))),
  })
})
afterEach(async () => {
  await hub.stop()
  await studio.stop()
  vi.restoreAllMocks()
})

/** Signs in on the studio's page. Returns the link that the browser would pass to the system. */
async function clickThroughLoginPage(): Promise<string> {
  const query = new URLSearchParams({
    redirect_uri: 'kelvo-hub://',
    state: 'state-1',
    code_challenge: createHash('sha256').update(VERIFIER).digest('base64url'),
    code_challenge_method: 'S256',
  })
  const page = await (await fetch(`${studio.baseUrl}/login?${query.toString()}`)).text()
  const button = /href="([^"]+)">Ada Brandt/.exec(page)![1]!.replaceAll('&#38;', '&')
  const { headers } = await fetch(studio.baseUrl + button, { redirect: 'manual' })
  return headers.get('location')!
}

/** Signs in like the page: receives the code through a link, exchanges it for tokens, and stores them in the hub. */
async function signIn(): Promise<SessionWithClientIdDestructured> {
  const links = hub.page.hear(NimbrelProtocolChannels.onCall)
  hub.shell.openUrl(await clickThroughLoginPage())
  const { searchParams } = new URL(await links.until())
  const clientId = searchParams.get('clientId')!
  const reply = await requestTokenFromAuthorization({
    apiParam: { urls: intoAPIParamURLs(hub.hub.appVars) },
    clientId,
    authorizationCode: searchParams.get('code')!,
    codeVerifier: VERIFIER,
  })
  if (reply._tag === 'Left') throw new Error(JSON.stringify(reply.left))
  const session = SessionHelper.intoDestructured({ ...reply.right, client_id: clientId })!
  return hub.page.ask(setSession, session)
}

async function isAccepted({ access_token }: SessionWithClientIdDestructured): Promise<boolean> {
  const { status } = await fetch(`${studio.baseUrl}/cdn/config/namespaces/northlight/config`, {
    headers: { authorization: `Bearer ${access_token}` },
  })
  return status === 200
}

/** All forms in which a file could contain a token: the token or parts of it, as text or as Base64. */
function formsOf({ access_token, refresh_token }: SessionWithClientIdDestructured): string[] {
  const [, payload = '', signature = ''] = access_token.split('.')
  const plain = [refresh_token, payload, signature]
  // The Base64 of a text depends on its position in the encoded data, but its middle has only three different forms.
  const encoded = plain.flatMap((text) =>
    [0, 1, 2].map((shift) => Buffer.from(text.slice(shift)).toString('base64').slice(4, -4)),
  )
  return [...plain, ...encoded]
}

/** The files below the hub's folder that contain a token of these sessions. */
async function findTokens(sessions: SessionWithClientIdDestructured[]): Promise<string[]> {
  const entries = await readdir(hub.folder, { recursive: true, withFileTypes: true })
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name))
  const contents = await Promise.all(files.map((file) => readFile(file, 'latin1')))
  const forms = sessions.flatMap(formsOf)
  return files.filter((_file, at) => forms.some((form) => contents[at]!.includes(form)))
}

test('a member signs in, stays signed in over a restart and a lost network, and leaves no token behind', async () => {
  const first = await signIn()
  expect(await isAccepted(first)).toBe(true)
  expect(await findTokens([first])).toEqual([])

  await hub.restart()
  expect(await hub.page.ask(safeGetSession, null)).toEqual(first)

  // The token expires while there is no network. Callers who need a session must wait.
  isOnline = false
  await clock.advance(90 * MINUTE)
  expect(await isAccepted(first)).toBe(false)
  const changes = hub.page.hear(onSessionChange)
  const asked = hub.page.ask(safeGetSession, null)
  await clock.advance(MINUTE)
  expect(changes.all).toEqual([])

  isOnline = true
  await clock.advance(MINUTE)
  const second = (await asked)!
  expect(second.access_token).not.toBe(first.access_token)
  expect(changes.all).toEqual([second])
  expect(await isAccepted(second)).toBe(true)

  await hub.page.ask(clearSession, null)
  expect(await hub.page.ask(safeGetSession, null)).toBeNull()
  await expect.poll(() => isAccepted(second)).toBe(false)
  await hub.restart()
  expect(await hub.page.ask(safeGetSession, null)).toBeNull()
  expect(await readdir(path.join(hub.hub.userDataDir, 'persist'))).not.toContain('user-session')
  expect(await findTokens([first, second])).toEqual([])
})

test('the search for tokens finds them in all their forms', async () => {
  const session = await signIn()
  const file = path.join(hub.folder, 'leak')
  for (const leak of [
    JSON.stringify(session),
    Buffer.from(`x${session.refresh_token}`).toString('base64'),
    Buffer.from(`Bearer ${session.access_token}`).toString('base64'),
  ]) {
    await writeFile(file, leak)
    expect(await findTokens([session])).toEqual([file])
  }
})
