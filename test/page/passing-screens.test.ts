/**
 * Screens that are visible only for a while, with only the keyboard: running downloads, answers, questions in between.
 */
import path from 'node:path'

import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, onTestFinished, test } from 'vitest'

import { turnsOf } from '../../studio/services/assistant.ts'
import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { makeGameFolder } from '../harness/game-folder.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import type { HubWithDevkits } from '../harness/sample-hub.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { walk } from './try-by-keyboard.ts'

/**
 * At the end of an answer, the assistant's text field takes the focus if nothing else has it. During the walk, this
 * would skip the controls in between.
 */
const untilAnswerEnds = (page: Page) => page.locator('[role=log][aria-busy=false]').waitFor()

describe.runIf(hasBrowser)('temporary screens', () => {
  let desk: HubWithDevkits
  let game: Awaited<ReturnType<typeof makeGameFolder>>

  beforeAll(async () => {
    desk = await startHubWithDevkits()
    game = await makeGameFolder({ 'Comet.sh': '#!/bin/sh\n' }, desk.room.hub.libsDir)
    await placeDiffer(desk.room.hub.libsDir)
    await desk.signIn('Ada Brandt')
    await desk.page.emulateMedia({ reducedMotion: 'reduce' })
  })
  afterAll(async () => {
    await desk?.stop()
    await game?.remove()
  })

  test('a running, a paused and a failed download, and a waiting one', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      const ada = memberNamed(studio.world, 'Ada Brandt')
      const comet = studio.world.game('Comet')
      const channel = comet.channel('On the way').subscribe(ada)
      for (const name of ['First', 'Second']) {
        channel.track(name, comet.build({ name, platform: 'windows', files: 4, smart: true }))
      }
      await game.tool.order({ command: 'download', afterFiles: 1, until: game.sign })
      const isFull = 'Error: There is not enough space on the disk.'
      await game.tool.order({ command: 'download', afterFiles: 1, end: 1, print: isFull })
      await open('/games/{Comet}/channels/distribution/{On the way}')
      for (const name of ['First', 'Second']) {
        await press(`${name}: Download`)
        await page.getByText('Build size').waitFor()
        await press('Download')
        await page.getByRole('dialog').waitFor({ state: 'detached' })
      }
      await meet('Downloading')
      await press('First: Pause')
      await meet('Resume')
      await meet('Insufficient storage')
      await press('Second: Details')
      await meet('Retry')
      await press('Close')
    }))

  test('an answer with a table, a link, code, a page and a mention', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      await open('/games/{Comet}/channels/discover')
      await press('AI Assistant')
      const answer = [
        'Here they [are](https://example.com/docs).',
        '| Level | Time |\n| --- | --- |\n| Docks | 4.0 s |',
        '```ts\nload("Docks")\n```',
        '```html\n<h1>Docks</h1>\n```',
      ].join('\n\n')
      turnsOf(studio.world).push(answer)
      const field = page.getByRole('textbox', { name: /^Ask anything/ })
      await field.click()
      await page.keyboard.type('#Nig')
      await meet('#Nightly')
      await field.press('Enter')
      await field.press('Enter')
      await page.getByText('HTML Preview').waitFor()
      await untilAnswerEnds(page)
      await meet('HTML Preview')
      await press('HTML Preview')
      await meet('Code')
    }))

  test('a deploy to several devkits, and its confirmation', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, room, page, open } = desk
      const ada = memberNamed(studio.world, 'Ada Brandt')
      const comet = studio.world.game('Comet')
      const build = comet.build({ platform: 'ps5', files: { 'Comet.pkg': 100_000 } })
      comet.channel('Test rooms').subscribe(ada).track('Debug', build)
      await room.ps5.order({ command: 'package install', afterFiles: 5, until: game.sign })
      await open('/games/{Comet}/channels/distribution/{Test rooms}')
      await press('Download')
      await page.getByText('Build size').waitFor()
      await press('Download')
      await press('Deploy')
      await press('Device group')
      await press('Test room')
      await meet('Deploy confirmation')
      await press('Yes')
      await press('Show details')
      // The button is disabled until the first bytes have arrived.
      await page.getByRole('dialog').getByRole('button', { name: 'Cancel all', disabled: false }).waitFor()
      await meet('Queued')
      await press('Cancel all')
      await meet('Yes')
      await press('No')
      await press('Close')
      await meet('Show details')
    }))

  test('the access to a channel, and the questions about it', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      const inside = studio.world
        .game('Comet')
        .channel('Inside', { public: false })
        .subscribe(memberNamed(studio.world, 'Ada Brandt'))
      inside.admit(memberNamed(studio.world, 'Mina Okafor'))
      const choose = async (placeholder: string, name: string) => {
        await page.getByPlaceholder(placeholder).last().fill(name)
        await page.getByRole('option', { name }).waitFor()
        await page.keyboard.press('Enter')
      }
      await open('/games/{Comet}/channels/distribution/{Inside}')
      await press('Channel settings')
      await press('Access')
      await choose('Add people and groups', 'Luis Ferreira')
      await meet('Assign Access to')
      await press('Cancel')
      await press('Remove')
      await meet('Delete Access')
      await press('Cancel')
      await press('Close')
      await press('subscriber(s)')
      await press('Invite subscribers')
      await choose('Search people or group', 'Mina Okafor')
      await meet('Send invitation')
      await press('Cancel')
      await press('Close')

      await open('/games/{Comet}/channels/discover')
      await press('Create a Distribution Channel')
      await page.getByLabel('Channel name').fill('Partners')
      await press('Share with external users')
      await press('Create')
      await meet('Add People to')
      await page.getByPlaceholder('john@example.com').click()
      await page.keyboard.type('partner@example.com')
      await page.keyboard.press('Enter')
      await meet('partner@example.com')
      await press('Add')
      await meet('added')
    }))

  test('the question whether the assistant may use a tool', () =>
    walk(desk, async ({ press, meet }) => {
      const { studio, page, open } = desk
      await open('/games/{Comet}/channels/discover')
      for (const name of ['Application Settings', 'AI Assistant', 'Add MCP Server']) await press(name)
      await page.getByPlaceholder('Server name').fill('Project files')
      await page.getByPlaceholder('Command to execute').fill(process.execPath)
      const program = path.join(import.meta.dirname, '../tools/mcp/server.mjs')
      await page.getByPlaceholder('Launch Arguments').fill(`${program} write_file`)
      await press('Save')
      await page.getByText('STDIO | CONNECTED').waitFor()
      await press('Close')
      // This message would cover the buttons below the question.
      await page.getByText('Application settings updated').waitFor({ state: 'detached' })
      await press('AI Assistant')
      turnsOf(studio.world).push([{ tool: 'write_file', input: { path: 'notes.md' } }], 'It is noted.')
      await page.getByRole('textbox', { name: /^Ask anything/ }).click()
      await page.keyboard.type('Write that down')
      await page.keyboard.press('Enter')
      await meet('May the assistant use')
      await press('Yes')
      await page.getByText('It is noted.').waitFor()
      await untilAnswerEnds(page)
      await meet('It is noted.')
    }))

  test('the settings of an MCP server', () =>
    walk(desk, async ({ press, meet }) => {
      const { page, open } = desk
      await open('/games/{Comet}/channels/discover')
      for (const name of ['Application Settings', 'AI Assistant', 'Add MCP Server']) await press(name)
      await page.getByPlaceholder('Server name').fill('Greeter')
      await press('HTTP')
      await meet('Server URL')
      await page.getByLabel('Server URL').fill('http://127.0.0.1:9')
      await press('Save')
      await meet('Greeter')
      for (const [name, text] of [
        ['Edit', 'Edit MCP Server'],
        ['Delete', 'Are you sure'],
      ] as const) {
        await press(name)
        await meet(text)
        await press('Cancel')
      }
    }))
})

test.runIf(hasBrowser)('the choice of an iPhone, which exists only on macOS', async () => {
  const desk = await startHubWithDevkits({ buildVars: { PAGE_PLATFORM: 'darwin' } })
  onTestFinished(desk.stop)
  const { studio, page } = desk
  const ada = memberNamed(studio.world, 'Ada Brandt')
  const comet = studio.world.game('Comet')
  const build = comet.build({ platform: 'ios', files: { 'Comet.ipa': 100_000 } })
  comet.channel('iPhones').subscribe(ada).track('Debug', build)
  await placeDiffer(desk.room.hub.libsDir)
  await desk.openAs('Ada Brandt', '/games/{Comet}/channels/distribution/{iPhones}')
  await walk(desk, async ({ press, meet }) => {
    await press('Download')
    await page.getByText('Build size').waitFor()
    await press('Download')
    await press('Deploy')
    await meet('QA phone 2')
    await press('QA phone 2')
    await meet('Deploy')
  })
})
