/** The screens before the hub's pages and those for new members, with only the keyboard. */
import { onTestFinished, test } from 'vitest'

import { fillSampleStudio } from '../../studio/sample-studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { startSampleHub } from '../harness/sample-hub.ts'
import { walk } from './try-by-keyboard.ts'

async function startNewHub(prepare?: (studio: Studio) => void) {
  const desk = await startSampleHub({
    isFirstStart: true,
    fill(studio) {
      fillSampleStudio(studio, { hasBanner: false })
      prepare?.(studio)
    },
  })
  onTestFinished(desk.stop)
  await desk.page.emulateMedia({ reducedMotion: 'reduce' })
  return desk
}

test.runIf(hasBrowser)(
  'the first start, the sign-in and the tour can be used with the keyboard',
  async () => {
    const desk = await startNewHub()
    const { page, openAs } = desk
    await walk(desk, async ({ press, meet }) => {
      await meet('Complete Setup')
      await page.getByRole('checkbox').click()
      await press('Complete Setup')
      await meet('Log in')
      await openAs('Sofia Lund', '/games')
      await meet('password')
      await openAs('Remy Castell', '/games')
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
      // Her studio has no game.
      await openAs('Nora Quist', '/games')
      await press('Start Quick Tour')
      await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
      await meet('Welcome Nora Quist')
      await press('Add your first game')
      await meet('Game Name')
    })
  },
)

test.runIf(hasBrowser)('the screen of a failed update can be used with the keyboard', async () => {
  const desk = await startNewHub(({ faults }) => faults.every('GET /updates/*/latest.json', { status: 503 }))
  await walk(desk, async ({ press, meet }) => {
    await meet('Update failed.')
    await press('Skip Update')
    await meet('Complete Setup')
  })
})

test.runIf(hasBrowser)('the game set-up can be used with the keyboard', async () => {
  const desk = await startNewHub()
  const { page, studio, openAs } = desk
  await walk(desk, async ({ press, meet }) => {
    await page.getByRole('checkbox').click()
    await press('Complete Setup')
    await page.getByText('Log in').first().waitFor()
    await openAs('Ada Brandt', '/games/{Comet}/channels/discover')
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
    const makeTracks = studio.faults.every('POST */tracks', { status: 403 })
    await press('Finish Setup')
    await meet('Retry')
    makeTracks()
    const makeKeys = studio.faults.every('POST */apikeys', { status: 403 })
    await press('Retry')
    await meet('Generate API key failed')
    makeKeys()
    await press('Regenerate API key')
    await meet('A new game successfully added!')
  })
})
