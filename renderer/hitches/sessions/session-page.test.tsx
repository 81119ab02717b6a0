import { expect, test, vi } from 'vitest'

import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { find } from '../../widgets/testing.tsx'
import { startReports } from '../testing/start-reports.ts'

async function playWithDrops() {
  const { play, drop, ...reports } = await startReports()
  const { id: session_id } = play()
  for (const [at, level_name] of ['Dock', 'Pier', 'Quay'].entries()) {
    drop({ session_id, level_name, occurred_at: `2027-01-11T08:1${at}:00Z` })
  }
  const openSession = (sessionId = session_id) => reports.openAt(hitchPath.session, { sessionId })
  return { ...reports, openSession }
}

const pressInTimeline = (key: string) =>
  find('[role=group]', 'FPS drop timeline').dispatchEvent(
    new KeyboardEvent('keydown', { key, bubbles: true }),
  )

/** Waits until the hitch in this level is selected. */
const sees = (level: string) => vi.waitFor(() => expect(find('dl dd:has(> div)').textContent).toBe(level))

test('arrow keys select the hitches of a session, and continue at the other end', async () => {
  const { openSession } = await playWithDrops()
  const page = await openSession()
  await page.sees('3 FPS drops')
  for (const [key, level] of [
    ['ArrowLeft', 'Quay'],
    ['ArrowRight', 'Dock'],
    ['ArrowRight', 'Pier'],
    ['ArrowLeft', 'Dock'],
    ['ArrowLeft', 'Quay'],
  ] as const) {
    pressInTimeline(key)
    await sees(level)
  }
  await page.sees('Budget: 33.3ms @ 30fps')
  await page.sees('Video not available for this FPS drop.')
})

test('each part that fails to load shows an error and can be reloaded', async () => {
  const { studio, openSession, callTo } = await playWithDrops()
  studio.faults.next(callTo('sessions/hitches'), { status: 400 })
  studio.faults.next(callTo('hitches'), { status: 400 })
  const page = await openSession()
  await page.sees('Failed to load sessions')
  await page.press('Refresh')
  await page.sees('Failed to load session FPS drops')
  await page.press('Refresh')
  await page.sees('3 FPS drops')

  studio.faults.next(callTo('hitches/*'), { status: 400 })
  pressInTimeline('ArrowRight')
  await page.sees('Failed to load data. Please try again.')
  await page.press('Refresh')
  await page.sees('Thread Breakdown')

  await openSession('gone')
  await page.sees('The session gone could not be found.')
})
