import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { expect, test, vi } from 'vitest'

import { apiKeysOf } from '../../../studio/services/config.ts'
import { help } from '../../help/help.ts'
import { gameChoice } from '../../page-shell/game-choice/game-choice.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { onboarding } from '../onboarding.ts'

test('a first game is created only once, even if answers get lost, and its key is shown once', async () => {
  const { studio, open } = await startScreenTest()
  const { world, faults } = studio
  const as = world.member('Nora Quist', 'developer')
  const page = await open([onboarding, help, gameChoice], { as, at: '/games' })
  await page.press('Help')
  await page.sees('Set up your game')
  // Without a game there is no tour.
  await page.seesNot('Take the tour')
  await page.press('Add your first game')
  await page.types('Game Name*', 'Paper Moon')

  // The studio creates the game, but its answer gets lost, so the hub searches for the game.
  faults.next('POST */games', { cutAfterBytes: 10 })
  faults.next('POST */apikeys', { status: 403 })
  await page.press('Add')
  await page.sees('the studio was told to fail')
  await page.press('Add')
  await page.sees('New game successfully added!')
  expect(world.games.map(({ name }) => name)).toEqual(['Paper Moon'])
  const [key] = apiKeysOf(world)
  await page.sees(key!.key)

  await page.press('Close')
  await page.sees(`at /games/${world.game('Paper Moon').id}`)
  await page.seesNot(key!.key)
})

test("a game that a colleague creates at the same moment is not taken for the member's", async () => {
  const { studio, open } = await startScreenTest()
  const { world, faults } = studio
  const page = await open([onboarding, help, gameChoice], {
    as: world.member('Nora Quist', 'developer'),
    at: '/games',
  })
  await page.press('Add your first game')
  await page.types('Game Name*', 'Paper Moon')
  faults.next('POST */games', { status: 409, body: { errorMessage: 'the game already exists' } })
  await page.press('Add')
  await page.sees('the game already exists')
  world.game('Paper Moon')
  await page.press('Add')
  await page.sees('the game already exists')
  expect(apiKeysOf(world)).toEqual([])
})

test("a game that a colleague creates after a lost answer is not taken for the member's", async () => {
  const { studio, open } = await startScreenTest()
  const { world, faults } = studio
  const as = world.member('Nora Quist', 'developer')
  const page = await open([onboarding, help, gameChoice], { as, at: '/games' })
  await page.press('Add your first game')
  await page.types('Game Name*', 'Paper Moon')
  shortenPauses()
  const heal = faults.every('POST */games', { drop: true })
  await page.press('Add')
  await page.sees('socket hang up')
  heal()
  world.game('Paper Moon')
  await page.press('Add')
  await page.sees('the game already exists')
  expect(apiKeysOf(world)).toEqual([])
})

test('a member who may not create games waits for a colleague to do so', async () => {
  const { studio, open } = await startScreenTest()
  const page = await open([onboarding, gameChoice], {
    as: studio.world.member('Mina Okafor', 'qa'),
    at: '/games',
  })
  await page.sees("You don't have any games yet.")
  await page.seesNot('Add your first game')
  const { id } = studio.world.game('Paper Moon')
  await vi.waitFor(() => {
    // Repeated, because the event has no effect while the first request for the games is still running.
    window.dispatchEvent(new Event('visibilitychange'))
    expect(document.body.textContent).toContain(`at /games/${id}`)
  })
})

test('the page for the first game stays open if the only game was deleted since the last visit', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const at = `/${world.namespace}/createGame`
  const WithLink = ({ children }: { children: ReactNode }) => (
    <>
      <Link to={at}>Back</Link>
      {children}
    </>
  )
  const as = world.member('Nora Quist', 'developer')
  const page = await open(onboarding, { as, at, providers: [WithLink] })
  await page.sees('Add your first game')
  world.game('Paper Moon')
  window.dispatchEvent(new Event('visibilitychange'))
  await page.sees('at /games')
  world.games = []
  await page.press('Back')
  await page.sees('Add your first game')
})
