/** Uploads a folder: announces its files, sends each one to the URL that the backend returns, and commits. */
import { openAsBlob } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'

import { list, record, text } from '../../../shared/core/codec.ts'
import { call, checksumOfFile } from './backend.ts'
import type { Access } from './backend.ts'
import type { ToolSession } from './session.ts'

export interface Upload extends Access {
  /** The build's path in the backend, which is different for smart builds and plain builds. */
  route: string
  folder: string
  entryPoint: string
  /** Returns the progress record that the tool writes. */
  describe(progress: { files: number; allFiles: number; bytes: number; allBytes: number }): object
}

const AddressesCodec = record({ files: list(record({ path: text, upload_url: text })) })

async function describeFiles(folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name))
  return Promise.all(
    files.map(async (file) => ({
      path: path.relative(folder, file).replaceAll(path.sep, '/'),
      filesize: (await stat(file)).size,
      checksum: await checksumOfFile(file),
    })),
  )
}

export async function upload(what: Upload, session: ToolSession): Promise<void> {
  const { folder, route, entryPoint, describe } = what
  const files = await describeFiles(folder)
  const body = JSON.stringify({ entry_point: entryPoint, files })
  const addresses = (await (await call(what, `${route}/uploads`, { method: 'POST', body })).json()) as unknown
  if (!AddressesCodec.is(addresses)) throw new Error('The backend gave no addresses')

  const allBytes = files.reduce((sum, { filesize }) => sum + filesize, 0)
  let bytes = 0
  for (const [at, address] of addresses.files.entries()) {
    const content = await openAsBlob(path.join(folder, address.path))
    const reply = await fetch(address.upload_url, { method: 'PUT', body: content })
    if (!reply.ok) throw new Error(`${address.path} was refused with ${reply.status}`)
    bytes += content.size
    await session.tell(describe({ files: at + 1, allFiles: files.length, bytes, allBytes }))
    await session.fileDone()
  }
  await call(what, `${route}/uploads/commit`, { method: 'POST' })
}
