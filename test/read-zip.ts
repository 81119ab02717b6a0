import { readFile } from 'node:fs/promises'
import { inflateRawSync } from 'node:zlib'

const DIRECTORY_ENTRY = Buffer.from('PK\x01\x02')
const DEFLATED = 8

/** Reads the text files of a small archive, in their order. */
export async function readZip(file: string): Promise<Record<string, string>> {
  const zip = await readFile(file)
  const texts: Record<string, string> = {}
  let at = zip.readUInt32LE(zip.lastIndexOf('PK\x05\x06') + 16)
  while (zip.subarray(at, at + 4).equals(DIRECTORY_ENTRY)) {
    const [nameLength, extraLength, commentLength] = [28, 30, 32].map((field) => zip.readUInt16LE(at + field))
    const name = zip.toString('utf8', at + 46, at + 46 + nameLength!)
    const entry = zip.readUInt32LE(at + 42)
    const begin = entry + 30 + zip.readUInt16LE(entry + 26) + zip.readUInt16LE(entry + 28)
    const content = zip.subarray(begin, begin + zip.readUInt32LE(at + 20))
    texts[name] = String(zip.readUInt16LE(at + 10) === DEFLATED ? inflateRawSync(content) : content)
    at += 46 + nameLength! + extraLength! + commentLength!
  }
  return texts
}
