import { generatePath } from 'react-router'
import { expect, test, vi } from 'vitest'

import { addHitch } from '../../../studio/world/hitches.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { find } from '../../widgets/testing.tsx'
import { hitches } from '../hitches.tsx'

async function openSession() {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  tenantOf(world).defaultUserFlags = { kelvo_hitch_reporter: true }
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const { row } = comet.build()
  const session = addPlaySession(world, row, ada, { session_started_at: '2027-01-11T08:00:00Z' })
  for (const [at, level_name] of ['Dock', 'Pier', 'Quay'].entries()) {
    addHitch(world, comet.id, row, {
      level_name,
      session_id: session.id,
      occurred_at: `2027-01-11T08:1${at}:00Z`,
      game_thread_ms: 10,
      render_thread_ms: 40,
      gpu_ms: 20,
    })
  }
  const openPage = (sessionId: string) =>
    open(hitches, { as: ada, at: generatePath(hitchPath.session, { gameId: comet.id, sessionId }) })
  const drops = `GET *games/${comet.id}/hitches`
  return { studio, session, openPage, drops }
}

const pressInTimeline = (key: string) =>
  find('[role=group]', 'FPS drop timeline').dispatchEvent(
    new KeyboardEvent('keydown', { key, bubbles: true }),
  )

/** The level of the drop that the inspector shows. */
const sees = (level: string) => vi.waitFor(() => expect(find('dl dd:has(> div)').textContent).toBe(level))

test('arrow keys go round the drops of a session', async () => {
  const { session, openPage } = await openSession()
  const page = await openPage(session.id)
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

test('what cannot be read is told, and can be asked for again', async () => {
  const { studio, session, openPage, drops } = await openSession()
  studio.faults.next(drops, { status: 400 })
  const page = await openPage(session.id)
  await page.sees('Failed to load session FPS drops')
  await page.press('Refresh')
  await page.sees('3 FPS drops')

  studio.faults.next(`${drops}/*`, { status: 400 })
  pressInTimeline('ArrowRight')
  await page.sees('Failed to load data. Please try again.')
  await page.press('Refresh')
  await page.sees('Thread Breakdown')

  await openPage('gone')
  await page.sees('The session gone could not be found.')
})
