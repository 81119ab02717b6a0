import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { prepareDiskTroubles } from '../../test/harness/killable-hub/disk-troubles.ts'
import { makeChatHistory } from './chat-history.ts'

test('the last forty messages are kept for a day', async () => {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'chat-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const clock = manualClock(Date.now())
  const history = makeChatHistory({ folder, clock })
  const say = (content: string) =>
    history.change((said) => [...said, { role: 'user', content, timestamp: clock.now() }])
  const read = async () => (await history.load()).map(({ content }) => content)

  const texts = Array.from({ length: 41 }, (_, at) => `Message ${at}`)
  // All at once, because answers and votes may arrive at the same time.
  await Promise.all(texts.map(say))
  expect(await read()).toEqual(texts.slice(1))
  await clock.advance(86_399_999)
  await say('Next day')
  expect(await read()).toEqual([...texts.slice(2), 'Next day'])
  await clock.advance(1)
  expect(await read()).toEqual(['Next day'])
})

test.each(['runs', 'quits'])(
  'messages that a full disk has refused stay readable, and are saved while the hub %s',
  async (moment) => {
    const disk = await prepareDiskTroubles()
    const folder = await mkdtemp(path.join(os.tmpdir(), 'chat-'))
    onTestFinished(() => rm(folder, { recursive: true }))
    const clock = manualClock(Date.now())
    const open = () => makeChatHistory({ folder, clock })
    const read = async (history: ReturnType<typeof open>) =>
      (await history.load()).map(({ content }) => content)
    const history = open()
    const say = (content: string) =>
      history.change((said) => [...said, { role: 'user', content, timestamp: clock.now() }])

    disk.refuse({ folder, changes: Infinity, code: 'ENOSPC' })
    await say('One')
    await say('Two')
    expect([await read(history), await read(open())]).toEqual([['One', 'Two'], []])
    disk.refuse({ folder: '', changes: 0, code: '' })
    if (moment === 'runs') await clock.advance(5000)
    else await history.close()
    expect(clock.pending()).toBe(0)
    expect(await read(history)).toEqual(['One', 'Two'])
    expect(await read(open())).toEqual(['One', 'Two'])
  },
)
