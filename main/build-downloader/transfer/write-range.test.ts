import type { FileHandle } from 'node:fs/promises'

import { expect, test } from 'vitest'

import { makeRangeWriter } from './write-range.ts'

test('after a partial write the rest is written, and an error of the disk is passed on', async () => {
  const stored = Buffer.alloc(20, '.')
  let room = 12
  const handle = {
    writev(pieces: readonly NodeJS.ArrayBufferView[], position = 0) {
      const bytes = Buffer.concat(pieces as Uint8Array[])
      const bytesWritten = Math.min(5, room, bytes.length)
      if (bytesWritten === 0) return Promise.reject(Object.assign(new Error('full'), { code: 'ENOSPC' }))
      room -= bytesWritten
      bytes.copy(stored, position ?? 0, 0, bytesWritten)
      return Promise.resolve({ bytesWritten, buffers: pieces })
    },
  }
  const claimed: number[] = []
  const write = async (text: string, position: number) => {
    const onStored = (bytes: number) => claimed.push(bytes)
    const writer = makeRangeWriter({ handle: handle as never, position, onStored })
    await writer.write(Buffer.from(text))
    await writer.end()
  }
  await write('0123456789', 3)
  expect(stored.toString()).toBe('...0123456789.......')
  await expect(write('abcdef', 13)).rejects.toMatchObject({ code: 'ENOSPC' })
  expect(claimed).toEqual([10])
})

/** Each write ends only when the test ends it. The write at position 0 then fails. */
function makeSlowHandle() {
  const running = new Map<number, () => void>()
  const writev = (_pieces: unknown, position: number) =>
    new Promise((resolve, reject) => {
      running.set(position, () => {
        running.delete(position)
        if (position === 0) reject(new Error('unplugged'))
        else resolve({ bytesWritten: Infinity })
      })
    })
  return { running, handle: { writev } as unknown as FileHandle }
}

const PIECE_BYTES = 2 ** 17

test.each([
  ['whose length shows how much is complete is written in order', false, [0]],
  ['with a separate progress record gets several writes at once', true, [0, PIECE_BYTES, 2 * PIECE_BYTES]],
])('a file %s, and is released only after all writes have ended', async (_what, mayLeaveGaps, started) => {
  const { running, handle } = makeSlowHandle()
  const writer = makeRangeWriter({ handle, position: 0, mayLeaveGaps })
  for (let piece = 0; piece < 3; piece++) void writer.write(new Uint8Array(PIECE_BYTES))
  let isOver = false
  const ending = writer.end().finally(() => (isOver = true))
  ending.catch(() => {})
  await new Promise(setImmediate)
  expect([...running.keys()]).toEqual(started)
  for (const end of running.values()) {
    expect(isOver).toBe(false)
    end()
    await new Promise(setImmediate)
  }
  await expect(ending).rejects.toThrow('unplugged')
})
