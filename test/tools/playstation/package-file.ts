import { createHash } from 'node:crypto'
import { open } from 'node:fs/promises'
import path from 'node:path'

export interface SampleTitle {
  /** The path of the package. */
  file: string
  titleId: string
  titleName: string
  version: string
  contentId: string
}

const digest = (data: string | Buffer) => createHash('sha256').update(data).digest()

/** Makes up the title information of a package. It is always the same for the same file. Null for an empty file. */
export async function readPackageFile(file: string, titlePrefix: string): Promise<SampleTitle | null> {
  const handle = await open(file)
  const { bytesRead, buffer } = await handle.read(Buffer.alloc(65_536))
  await handle.close()
  if (bytesRead === 0) return null
  const titleName = path.parse(file).name
  const titleId = titlePrefix + String(digest(titleName).readUInt32BE() % 100_000).padStart(5, '0')
  const content = digest(buffer.subarray(0, bytesRead))
  return {
    file,
    titleId,
    titleName,
    version: `01.${String(content[0]! % 100).padStart(2, '0')}`,
    contentId: `EP0000-${titleId}_00-${content.toString('hex').slice(0, 16).toUpperCase()}`,
  }
}
