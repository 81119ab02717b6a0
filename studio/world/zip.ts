/*
 * Builds the whole zip in memory. Each file yields an entry with its data and a directory record
 * that points back to it, and both share the same block of header fields. The directory and the
 * end record follow the last entry.
 */
import { crc32 } from 'node:zlib'

import { given } from '../content/content.ts'
import type { Content } from '../content/content.ts'

/** Creates a zip of a few uncompressed files, with the permissions that programs need. */
export function zipOf(files: Record<string, { text: string; isProgram?: boolean }>): Content {
  const entries: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [path, { text, isProgram = false }] of Object.entries(files)) {
    const name = Buffer.from(path)
    const data = Buffer.from(text)
    // The fields that both headers have in common. Bytes left at zero mean no flags, no
    // compression and no extra field.
    const facts = Buffer.alloc(26)
    facts.writeUInt16LE(20, 0)
    facts.writeUInt16LE(0x21, 8) // 1 January 1980
    facts.writeUInt32LE(crc32(data), 10)
    facts.writeUInt32LE(data.length, 14)
    facts.writeUInt32LE(data.length, 18)
    facts.writeUInt16LE(name.length, 22)
    const place = Buffer.alloc(14)
    // The upper 16 bits hold the Unix file mode, 0o100755 for a program. The shift makes the
    // number negative, and `>>> 0` turns it back into the unsigned value that the write accepts.
    place.writeUInt32LE(((0o100_000 + (isProgram ? 0o755 : 0o644)) << 16) >>> 0, 6)
    place.writeUInt32LE(offset, 10)
    const entry = Buffer.concat([Buffer.from('PK\x03\x04'), facts, name, data])
    entries.push(entry)
    // The 3 after the version marks the entry as made on Unix, so that unzip tools read the mode.
    directory.push(Buffer.from('PK\x01\x02\x14\x03'), facts, place, name)
    // After the last file, this is also the position where the directory starts.
    offset += entry.length
  }
  const end = Buffer.alloc(18)
  const directoryBytes = Buffer.concat(directory)
  end.writeUInt16LE(entries.length, 4)
  end.writeUInt16LE(entries.length, 6)
  end.writeUInt32LE(directoryBytes.length, 8)
  end.writeUInt32LE(offset, 12)
  return given(Buffer.concat([...entries, directoryBytes, Buffer.from('PK\x05\x06'), end]))
}
