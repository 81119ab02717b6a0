import { createHash } from 'node:crypto'
import { lstat, mkdir, rmdir, stat, unlink } from 'node:fs/promises'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { sleep } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'

type OnSecondInstance = (args: string[]) => void

const ANSWER_TIMEOUT_MS = 2000
const ATTEMPTS = 100
/** Longer than it takes to clear a dead socket, or for a new socket to answer. */
const CLEARING_MS = 50

interface LockParts {
  userData: string
  args: readonly string[]
  onSecondInstance: OnSecondInstance
}

/**
 * The first process listens on a socket in the user-data folder. Later ones hand it their arguments and get null. A
 * socket that a killed process has left behind is deleted.
 */
export async function takeInstanceLock(parts: LockParts): Promise<Unsubscribe | null> {
  await mkdir(parts.userData, { recursive: true, mode: 0o700 })
  const socket = await socketOf(parts.userData)
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const found = await fileIdentity(socket)
    const server = await listen(socket, parts.onSecondInstance)
    if (server) return () => void server.close()
    if (await handOver(socket, parts.args)) return null
    await sleep(CLEARING_MS)
    if (await handOver(socket, parts.args)) return null
    await clearDeadSocket(socket, found)
  }
  throw new Error(`The instance lock ${socket} cannot be taken, but no hub answers on it`)
}

/** The limit of macOS, the lowest of all systems. */
const LONGEST_SOCKET_PATH = 103

async function socketOf(userData: string): Promise<string> {
  const folder = resolve(userData)
  const digest = (text: string) => createHash('sha256').update(text).digest('hex')
  if (process.platform === 'win32') return `\\\\.\\pipe\\hub-${digest(folder.toLowerCase())}`
  const socket = join(folder, 'instance.sock')
  if (Buffer.byteLength(socket) <= LONGEST_SOCKET_PATH) return socket
  return join(await ownFolder(join(tmpdir(), `hub-${digest(folder).slice(0, 16)}`)), 'instance.sock')
}

/**
 * Everybody can create folders in the temporary folder, and the owner of this one could read the links that a second
 * start hands over.
 */
async function ownFolder(folder: string): Promise<string> {
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const { uid } = await lstat(folder)
  if (uid !== process.getuid?.()) throw new Error(`The folder ${folder} belongs to another user`)
  return folder
}

function listen(socket: string, onSecondInstance: OnSecondInstance): Promise<Server | null> {
  return new Promise((resolveServer, reject) => {
    const server = createServer({ allowHalfOpen: true }, (connection) => {
      let text = ''
      connection.on('data', (chunk) => (text += chunk.toString()))
      connection.on('error', () => {})
      connection.on('end', () => {
        connection.end('heard')
        const args = parseArguments(text)
        if (args) onSecondInstance(args)
      })
    })
    server.on('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolveServer(null)
      else reject(error)
    })
    server.listen(socket, () => resolveServer(server.unref()))
  })
}

function parseArguments(text: string): string[] | null {
  try {
    const value: unknown = JSON.parse(text)
    const isList = Array.isArray(value) && value.every((item) => typeof item === 'string')
    return isList ? value : null
  } catch {
    return null
  }
}

/** False when no process listens on the socket any more. A process that is merely slow still counts. */
function handOver(socket: string, args: readonly string[]): Promise<boolean> {
  return new Promise((resolveHeard) => {
    const connection = connect(socket, () => connection.end(JSON.stringify(args)))
    connection.on('data', () => resolveHeard(true))
    connection.on('error', () => resolveHeard(false))
    connection.setTimeout(ANSWER_TIMEOUT_MS, () => {
      connection.destroy()
      resolveHeard(true)
    })
  })
}

/**
 * Two starts may find the same dead socket, and the slower one must not delete the new socket of the faster one. So
 * only one at a time clears, and it deletes only the very file that it found dead.
 */
async function clearDeadSocket(socket: string, dead: string | null): Promise<void> {
  const guard = `${socket}.clearing`
  try {
    await mkdir(guard)
  } catch {
    await sleep(CLEARING_MS)
    if (await isAbandoned(guard)) await rmdir(guard).catch(() => {})
    return
  }
  try {
    if ((await fileIdentity(socket)) === dead) await unlink(socket)
  } catch {
    // Another start has deleted it already.
  } finally {
    await rmdir(guard)
  }
}

/** True when a start was killed while it cleared the socket. */
async function isAbandoned(guard: string): Promise<boolean> {
  const made = await stat(guard).catch(() => null)
  return made !== null && Date.now() - made.mtimeMs > ANSWER_TIMEOUT_MS
}

async function fileIdentity(path: string): Promise<string | null> {
  try {
    const { ino, mtimeNs } = await stat(path, { bigint: true })
    return `${ino} ${mtimeNs}`
  } catch {
    return null
  }
}
