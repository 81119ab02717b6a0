/** Kills the hub before each change to its records, as in a power cut. The next hub must find them undamaged. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { aiChannel } from '../shared/assistant/channels.ts'
import { isLeft } from '../shared/core/result.ts'
import { channels as xbox } from '../shared/devkits/xbox/channels.ts'
import { StateManagerChannels } from '../shared/frame/named-states.ts'
import { LaunchArgumentsManagerChannels } from '../shared/installers/launch-argument.ts'
import { SessionManagerChannels } from '../shared/session/channels.ts'
import { SessionHelper } from '../shared/session/session.ts'
import { startStudio } from '../studio/studio.ts'
import { HubDied, startKillableHub } from './harness/killable-hub/killable-hub.ts'
import type { KillableHub } from './harness/killable-hub/killable-hub.ts'
import type { PageClient } from './harness/page-client.ts'

interface Records {
  /** A part of the names of their files. */
  files: string
  add(hub: KillableHub, entry: string): Promise<unknown>
  /** Oldest first. */
  read(page: PageClient): Promise<string[]>
}

/** Values with a key of their own, like the settings and the member's choices for each track. */
const wishes = { key: ['wishes'] }
async function readWishes(page: PageClient): Promise<string[]> {
  const loaded = await page.ask(StateManagerChannels.loadPersistentNamedState, wishes)
  if (!isLeft(loaded)) return JSON.parse(loaded.right) as string[]
  // Nothing was saved yet. An unreadable file would give another error.
  expect(loaded.left.load).toMatchObject({ sign: 'LoadError', data: 'ENOENT' })
  return []
}

const kinds: Record<string, Records> = {
  'settings and choices for tracks': {
    files: 'wishes',
    async add({ page }, entry) {
      const data = JSON.stringify([...(await readWishes(page)), entry])
      await page.ask(StateManagerChannels.savePersistentNamedStateAsync, { ...wishes, data })
    },
    read: readWishes,
  },
  'questions to the assistant': {
    files: 'ai-chat-history',
    async add({ page, ended }, message) {
      const finish = page.hear(aiChannel.onFinish)
      await page.ask(aiChannel.sendPrompt, { message, context: null })
      const died = ended.then(() => Promise.reject(new HubDied('It died while it was answering')))
      await Promise.race([finish.until(), died])
    },
    read: async (page) =>
      (await page.ask(aiChannel.loadChatHistory, null))
        .filter(({ role }) => role === 'user')
        .map(({ content }) => content),
  },
  devkits: {
    files: 'xbox',
    add: ({ page }, address) =>
      page.ask(xbox.xboxManager.addDevice, { address, deviceName: null, consoleType: 'xsx' }),
    read: async (page) => Object.keys(await page.ask(xbox.xboxManager.listDevices, null)),
  },
  'launch arguments': {
    files: 'launch',
    add: ({ page }, label) =>
      page.ask(LaunchArgumentsManagerChannels.addNewLaunchArgument, {
        gameId: 'comet',
        label,
        argument: '-windowed',
        platformId: 1,
      }),
    read: async (page) => {
      const kept = await page.ask(LaunchArgumentsManagerChannels.getLaunchArgumentListByGameId, 'comet')
      return kept.map(({ label }) => label)
    },
  },
}

test.each(Object.entries(kinds))(
  '%s are kept, no matter when the hub is killed',
  async (_, { files, add, read }) => {
    const folder = await mkdtemp(path.join(tmpdir(), 'records-'))
    const studio = await startStudio()
    const start = () => startKillableHub({ folder, buildVars: studio.hubVars, speed: 20 })
    let hub = await start()
    onTestFinished(async () => {
      await hub.kill()
      await studio.stop()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    })
    await hub.page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn())!)
    await add(hub, '192.0.2.1')

    let deaths = 0
    for (let isOver = false; !isOver; deaths++) {
      const before = await read(hub.page)
      const entry = `192.0.2.${deaths + 2}`
      hub.planDeath({ afterChanges: deaths, like: files })
      isOver = await add(hub, entry).then(
        () => true,
        (thrown: unknown) => {
          if (thrown instanceof HubDied) return false
          throw thrown
        },
      )
      // A record must be on disk before the hub replies, so it survives even if the machine loses power right after.
      await hub.kill()
      hub = await start()
      const after = await read(hub.page)
      expect(after).toEqual(isOver || after.length > before.length ? [...before, entry] : before)
    }
    expect(deaths).toBeGreaterThan(1)
  },
)
