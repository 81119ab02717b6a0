/** What members meet before the pages of the hub, and while they are new to it, by keyboard alone. */
import { expect, onTestFinished, test } from 'vitest'

import { fillSampleStudio } from '../../studio/sample-studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'
import { startSampleHub } from '../harness/sample-hub.ts'
import { startWalk } from './try-by-keyboard.ts'

async function startNewHub(prepare?: (studio: Studio) => void) {
  const game = await makeGameFolder({ 'Ferrow.sh': '#!/bin/sh\n' })
  const desk = await startSampleHub({
    isFirstStart: true,
    libsDir: game.tool.libsDir,
    fill(studio) {
      fillSampleStudio(studio, { hasBanner: false })
      prepare?.(studio)
    },
  })
  onTestFinished(async () => {
    await desk.stop()
    await game.remove()
  })
  await desk.page.emulateMedia({ reducedMotion: 'reduce' })
  return {
    ...startWalk(desk),
    page: desk.page,
    game,
    comeAs: (name: string, address = '/games') => desk.openAs(name, address),
  }
}

test.runIf(hasBrowser)(
  'every control of the first start, the sign-in and the tour can be reached',
  async () => {
    const { page, barriers, meet, comeAs, press } = await startNewHub()
    await meet('Complete Setup')
    await page.getByRole('checkbox').click()
    await press('Complete Setup')
    await meet('Log in')
    await comeAs('Sofia Lund')
    await meet('password')
    await comeAs('Remy Castell')
    await meet('Start Quick Tour')
    await press('Start Quick Tour')
    await meet('1 of')
    for (let step = 2; (await page.getByRole('button', { name: 'Finish' }).count()) === 0; step++) {
      await press('Next')
      await meet(`${step} of`)
    }
    await press('Finish')
    await meet('Ready to set up your game')
    await press(/^Close$/)
    await meet('Set Up Your Game Later?')
    // A studio without a game.
    await comeAs('Nora Quist')
    await press('Start Quick Tour')
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
    await meet('Welcome Nora Quist')
    await press('Add your first game')
    await meet('Game Name')
    expect(barriers).toEqual({})
  },
)

test.runIf(hasBrowser)('every control beside an update that has failed can be reached', async () => {
  const { barriers, meet, press } = await startNewHub(({ faults }) =>
    faults.every('GET /updates/*/latest.json', { status: 503 }),
  )
  await meet('Update failed.')
  await press('Skip Update')
  await meet('Complete Setup')
  expect(barriers).toEqual({})
})

test.runIf(hasBrowser)(
  'every control on the way to a new game, and to its first build, can be reached',
  async () => {
    const { page, game, barriers, meet, comeAs, press } = await startNewHub()
    await page.getByRole('checkbox').click()
    await press('Complete Setup')
    await page.getByText('Log in').first().waitFor()
    await comeAs('Ada Brandt', '/games/{Comet}/channels/distribution/{Nightly}')
    await page.getByText('Comet 0.9.3 hotfix').waitFor()
    await dropFolder(page, game.folder, 'Tracks')
    await meet('Build type')
    await comeAs('Ada Brandt', '/games/{Comet}/devices/androidManager')
    await meet('Pair')

    await comeAs('Ada Brandt', '/games/{Comet}/channels/discover')
    await press('Help')
    await press('Set up your game')
    await press('Start New Setup')
    await meet('Tell us about your game')
    await press('Exit')
    await meet('Exit Game Setup')
    await press('Cancel')
    await page.getByLabel('Game Name').fill('Ferrow Isle')
    await page.getByRole('checkbox', { name: 'Linux', exact: true }).click()
    await press('Next')
    await meet('Configuration')
    for (const part of ['Version', 'Configuration']) await page.getByRole('checkbox', { name: part }).click()
    await press('Next')
    await meet('Debug')
    for (const name of ['Debug', 'Release']) await page.getByRole('checkbox', { name }).click()
    await press('Next')
    await meet('Finish')
    await press('Finish')
    await meet('Finish Setup')
    await press('Configuration Preview')
    await meet('PLAYTEST')
    await press('Close')
    await press('Finish Setup')
    await meet('A new game successfully added!')
    expect(barriers).toEqual({})
  },
)
