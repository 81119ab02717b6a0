/** Calls to the backend by the stand-in for the maker's tool. */
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { pipeline } from 'node:stream/promises'

import { list, number, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'

export const ToolFileCodec = record({ id: text, path: text, filesize: number, checksum: text })
export type ToolFile = TypeOf<typeof ToolFileCodec>

export const ToolManifestCodec = record({
  id: text,
  files: list(ToolFileCodec),
  default_launch_process: record({ entry_point: text }),
})
export type ToolManifest = TypeOf<typeof ToolManifestCodec>

export interface Access {
  baseUrl: string
  token: string
}

/** The tool's exit code if the backend rejects its token. */
const REFUSED_SESSION = 3

export async function call(
  { baseUrl, token }: Access,
  path: string,
  init: RequestInit = {},
): Promise<Response> {
  const reply = await fetch(baseUrl + path, {
    ...init,
    headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
  })
  if (reply.status === 401) process.exit(REFUSED_SESSION)
  if (!reply.ok) throw new Error(`${path} answered ${reply.status}`)
  return reply
}

export async function checksumOfFile(file: string): Promise<string | null> {
  const hash = createHash('sha256')
  try {
    await pipeline(createReadStream(file), hash)
    return hash.digest('hex')
  } catch {
    return null
  }
}
