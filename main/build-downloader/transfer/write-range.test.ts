import type { FileHandle } from 'node:fs/promises'

import { expect, test } from 'vitest'

import { makeRangeWriter } from './write-range.ts'

test('a disk that takes only a part of the bytes gets the rest, and its refusal is passed on', async () => {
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

/** Writes end only when they are told to, the first one that is given with a failure. */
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
  ['whose length tells how much is there gets its bytes in their order', false, [0]],
  ['that is followed otherwise gets many at once', true, [0, PIECE_BYTES, 2 * PIECE_BYTES]],
])('a file %s, and is let go when no write goes on', async (_what, mayLeaveGaps, started) => {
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
