/** Long tasks while everything fails. Each failure must be shown only once, and the next attempt must succeed. */
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'

import { votesOf } from '../../studio/services/assistant-votes.ts'
import { turnsOf } from '../../studio/services/assistant.ts'
import { memberNamed } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'
import { pressFirst } from '../harness/use-screen.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'

const discover = '/games/{Comet}/channels/discover'
const nightly = '/games/{Comet}/channels/distribution/{Nightly}'

const named = (rows: readonly object[], name: string) =>
  rows.filter((row) => Object.values(row).includes(name)).length

describe.runIf(hasBrowser)('long tasks while everything fails:', () => {
  let day: BadDay
  let game: Awaited<ReturnType<typeof makeGameFolder>>
  beforeAll(async () => {
    day = await startBadDay()
    const { libsDir } = day.room.hub
    game = await makeGameFolder({ 'Comet.sh': '#!/bin/sh\n', 'Level.pak': 'a level' }, libsDir)
    await placeDiffer(libsDir)
  })
  afterAll(async () => {
    await day?.stop()
    await game?.remove()
  })
  afterEach(() => day.heal())

  /** Every place where a failure can be shown. */
  const told = () => day.messages.or(day.page.getByRole('alert').filter({ hasText: /\w/ }))
  async function failsOnce(): Promise<void> {
    await day.hurry(() => told().first().waitFor())
    await day.settled()
    expect(await told().allInnerTexts()).toHaveLength(1)
  }

  test('a build is uploaded', async () => {
    const { page, studio } = day
    const { world } = studio
    const counts = () => [
      named(world.tracks, 'Winter'),
      named(world.versions, '2.0'),
      named(world.builds, 'Second'),
    ]
    const texts = { 'Enter track name': 'Winter', 'Enter version name': '2.0', 'Enter build name': 'Second' }
    await day.start(nightly)
    await dropFolder(page, game.folder, 'Tracks')
    const trackName = page.getByPlaceholder('Enter track name')
    await trackName.fill('Autumn')
    await day.loseNetwork()
    await day.findNetwork()
    await day.settled()
    expect(await trackName.inputValue()).toBe('Autumn')
    await pressFirst(page, 'Cancel')
    await trackName.waitFor({ state: 'detached' })

    await dropFolder(page, game.folder, 'Tracks')
    await page.getByRole('radio', { name: 'Smart Build' }).click()
    for (const [field, text] of Object.entries(texts)) await page.getByPlaceholder(field).fill(text)

    async function failAndOpenAgain() {
      await failsOnce()
      day.heal()
      await pressFirst(page, 'Close')
      await day.settled()
      expect(await told().count()).toBe(0)
      await expect.poll(counts).toEqual([0, 0, 0])
      await dropFolder(page, game.folder, 'Tracks')
      for (const [field, text] of Object.entries(texts))
        expect(await page.getByPlaceholder(field).inputValue()).toBe(text)
    }
    day.fillDisk()
    studio.faults.every('*', { status: 500 })
    await pressFirst(page, 'Upload')
    await failAndOpenAgain()

    // The studio creates them, but its replies get lost.
    for (const made of ['versions', 'tracks']) studio.faults.next(`POST /*/${made}`, { cutAfterBytes: 0 })
    await game.tool.order({ command: 'upload', afterFiles: 1, until: game.sign })
    await pressFirst(page, 'Upload')
    const card = page.getByRole('article').filter({ hasText: 'Winter' })
    await card.getByRole('button', { name: 'Cancel' }).waitFor()
    day.fillDisk()
    await day.loseNetwork()
    await day.findNetwork()
    await game.giveSign()
    await day.hurry(() => card.getByRole('button', { name: 'Download' }).waitFor())
    expect(counts()).toEqual([1, 1, 1])
    expect(await told().count()).toBe(0)
  })

  test('a new game is set up', async () => {
    const { page, studio } = day
    const countGames = () => named(studio.world.games, 'Ferrow Isle')
    await day.start(discover)
    for (const name of ['Help', 'Set up your game', 'Start New Setup']) await pressFirst(page, name)
    await page.getByLabel('Game Name').fill('Ferrow Isle')
    for (const name of ['Linux', 'Next', 'Version', 'Next', 'Release', 'Next', 'Finish', 'Finish Setup']) {
      if (name === 'Finish Setup') {
        day.fillDisk()
        studio.faults.every('*', { status: 500 })
      }
      await pressFirst(page, name)
    }
    await failsOnce()
    expect(countGames()).toBe(0)
    day.heal()

    await day.refuseToken()
    studio.faults.every('*', { drop: true })
    await pressFirst(page, 'Retry')
    await failsOnce()
    studio.faults.clear()
    expect(countGames()).toBe(0)

    // The studio creates the game, but its reply gets lost.
    studio.faults.next('POST /*games', { cutAfterBytes: 0 })
    await pressFirst(page, 'Retry')
    const isMade = page.getByText('A new game successfully added!')
    await told().or(isMade).first().waitFor()
    if ((await told().count()) > 0) await pressFirst(page, 'Retry')
    await isMade.waitFor()
    expect(countGames()).toBe(1)
  })

  test('a build is deployed to a devkit', async () => {
    const { page, studio, room } = day
    const ada = memberNamed(studio.world, 'Ada Brandt')
    const comet = studio.world.game('Comet')
    const build = comet.build({ platform: 'ps5', files: { 'Comet.pkg': 100_000 } })
    comet.channel('Test rooms').subscribe(ada).track('Debug', build)
    const countRuns = async () => (await room.ps5.runs()).filter((words) => words.includes('install')).length
    await day.start('/games/{Comet}/channels/distribution/{Test rooms}')
    await pressFirst(page, 'Download')
    await page.getByText('Build size').waitFor()
    await pressFirst(page, 'Download')
    await page.getByRole('button', { name: 'Deploy' }).waitFor()

    async function deploy() {
      await pressFirst(page, 'Deploy')
      await pressFirst(page, 'Test room, left')
      await pressFirst(page, 'Yes')
    }
    await room.ps5.order({ command: 'package install', end: 1 })
    await deploy()
    await day.messages.first().waitFor()
    await day.closeMessages()

    day.fillDisk()
    await day.refuseToken()
    await day.loseNetwork(deploy)
    await day.findNetwork()
    await expect.poll(countRuns).toBe(2)
    await page.getByRole('button', { name: 'Deploy' }).waitFor()
    await day.settled()
    expect(await countRuns()).toBe(2)
  })

  test('the assistant answers a question, and stores a vote', async () => {
    const { page, studio } = day
    await day.start('/games/{Harbor Lights}/channels/discover')
    await pressFirst(page, 'AI Assistant')
    const editor = page.locator('[role=textbox]:focus')
    await editor.waitFor()
    await page.keyboard.type('How is it tonight?')
    await day.refuseToken()
    await day.loseNetwork()
    await page.keyboard.press('Enter')
    const apology = page.getByText('Sorry, I encountered an error')
    await apology.waitFor()
    await day.findNetwork()

    day.fillDisk()
    turnsOf(studio.world).push('All is well')
    await editor.waitFor()
    await page.keyboard.type('And now?')
    await page.keyboard.press('Enter')
    await page.getByText('All is well').waitFor()
    expect(await apology.count()).toBe(1)
    expect(await page.getByText('How is it tonight?').count()).toBe(1)
    expect(await day.messages.count()).toBe(0)
    day.heal()

    // Now the vote fails while it is being stored.
    const answers = Promise.withResolvers<void>()
    studio.faults.every('*', { until: answers.promise, status: 500 })
    await pressFirst(page, 'Good')
    await page.getByRole('button', { name: 'Bad' }).waitFor({ state: 'detached' })
    answers.resolve()
    await day.hurry(() => page.getByRole('button', { name: 'Bad' }).waitFor())
    studio.faults.clear()
    await pressFirst(page, 'Good')
    await expect.poll(() => [...votesOf(studio.world).values()]).toEqual([1])
  })
})
