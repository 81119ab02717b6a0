/**
 * The object store of the services. Every URL is signed and expires. The files of builds come from the world; all
 * others (logs, screenshots, attachments, uploads) are stored by name.
 */
import { createHmac } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { mkdtemp, rm, stat } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'

import { given, stored } from '../content/content.ts'
import type { Content } from '../content/content.ts'
import type { World } from '../world/world.ts'

export interface Storage {
  put(name: string, content: string | Uint8Array | Content): void
  get(name: string): Content | undefined
  remove(name: string): void
  /** A URL from which anybody can read the file until it expires. */
  readAddress(name: string): string
  /** A URL to which anybody can PUT the file until it expires. */
  uploadAddress(name: string): string
  /** Signs a path below /storage. */
  sign(path: string, use?: 'read' | 'write'): string
  isSigned(path: string, query: Record<string, string | undefined>, use: 'read' | 'write'): boolean
  /** Makes all URLs invalid that were given out so far. */
  expireAddresses(): void
  receive(name: string, body: IncomingMessage): Promise<void>
  close(): Promise<void>
}

const LIFETIME_MS = 3_600_000

export function makeStorage(world: World, baseUrl: string): Storage {
  const files = new Map<string, Content>()
  let generation = 0
  let uploads: Promise<string> | undefined
  let uploadCount = 0

  const signature = (path: string, expires: string, use: string) =>
    createHmac('sha256', `storage of ${world.seed}`)
      .update(`${use} ${path} ${expires} ${generation}`)
      .digest('hex')
  const pathOf = (name: string) => `/storage/files/${name.split('/').map(encodeURIComponent).join('/')}`

  const storage: Storage = {
    put: (name, content) =>
      void files.set(name, typeof content === 'object' && 'pieces' in content ? content : given(content)),
    get: (name) => files.get(name),
    remove: (name) => void files.delete(name),
    readAddress: (name) => storage.sign(pathOf(name)),
    uploadAddress: (name) => storage.sign(pathOf(name), 'write'),
    sign(path, use = 'read') {
      const expires = String(world.clock.now() + LIFETIME_MS)
      return `${baseUrl}${path}?expires=${expires}&signature=${signature(path, expires, use)}`
    },
    isSigned(path, { expires = '', signature: given_ = '' }, use) {
      return given_ === signature(path, expires, use) && Number(expires) > world.clock.now()
    },
    expireAddresses: () => {
      generation++
    },
    async receive(name, body) {
      uploads ??= mkdtemp(join(tmpdir(), 'studio-uploads-'))
      const file = join(await uploads, String(uploadCount++))
      await pipeline(body, createWriteStream(file))
      files.set(name, stored(file, (await stat(file)).size))
    },
    async close() {
      if (uploads) await rm(await uploads, { recursive: true, force: true })
    },
  }
  return storage
}
