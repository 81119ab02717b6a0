import { createHash } from 'node:crypto'
import { link, mkdir, rename, stat, unlink } from 'node:fs/promises'
import { connect, createServer, type Server } from 'node:net'
import { join, resolve } from 'node:path'
import type { Unsubscribe } from '../../../shared/core/events.ts'

type OnSecondInstance = (args: string[]) => void

const ANSWER_TIMEOUT_MS = 2000
const ATTEMPTS = 5

interface LockParts {
  userData: string
  args: readonly string[]
  onSecondInstance: OnSecondInstance
}

/**
 * Whoever listens on the socket in the user-data folder is the one instance; the others hand it their
 * arguments and get null. The socket of a killed holder answers nobody and is cleared away.
 */
export async function takeInstanceLock(parts: LockParts): Promise<Unsubscribe | null> {
  await mkdir(parts.userData, { recursive: true })
  const socket = socketOf(parts.userData)
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const found = await fileIdentity(socket)
    const server = await listen(socket, parts.onSecondInstance)
    if (server) return () => void server.close()
    if (await handOver(socket, parts.args)) return null
    await clearDeadSocket(socket, found)
  }
  throw new Error(`The instance lock ${socket} can neither be taken nor reached`)
}

function socketOf(userData: string): string {
  if (process.platform !== 'win32') return join(userData, 'instance.sock')
  const name = createHash('sha256').update(resolve(userData).toLowerCase()).digest('hex')
  return `\\\\.\\pipe\\hub-${name}`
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

/** False when nobody listens any more. A holder that is merely slow still counts as one. */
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
 * Two starts may find the same dead socket. The slower one must not take away the socket that the faster one
 * listens on by now, so it looks at what it holds and puts a living one back.
 */
async function clearDeadSocket(socket: string, dead: string | null): Promise<void> {
  const aside = `${socket}-${process.pid}-${Date.now()}`
  try {
    await rename(socket, aside)
    if ((await fileIdentity(aside)) !== dead) await link(aside, socket)
    await unlink(aside)
  } catch {
    // Somebody else was faster; the next attempt finds out.
  }
}

async function fileIdentity(path: string): Promise<string | null> {
  try {
    const { ino, mtimeNs } = await stat(path, { bigint: true })
    return `${ino} ${mtimeNs}`
  } catch {
    return null
  }
}
