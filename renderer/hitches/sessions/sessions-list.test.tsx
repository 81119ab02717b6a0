import { test } from 'vitest'

import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { startReports } from '../testing/start-reports.ts'

test('sorting, filtering and searching sessions go back to page 1', async () => {
  const { play, openAt, asks } = await startReports()
  for (let times = 0; times < 45; times++) play()
  const page = await openAt(gamePath.sessions)
  const firstPage = { offset: '0', limit: '20' }
  const turnPage = async (question = {}) => {
    await page.press('Next page')
    await asks('sessions/hitches', { ...question, ...firstPage, offset: '20' })
  }
  await turnPage()
  await page.press('Duration')
  await asks('sessions/hitches', { ...firstPage, sortBy: 'duration_seconds:desc' })
  await turnPage({ sortBy: 'duration_seconds:desc' })
  await page.press('Duration')
  const sorted = { sortBy: 'duration_seconds:asc' }
  await asks('sessions/hitches', { ...firstPage, ...sorted })

  await turnPage(sorted)
  await page.press('All Sessions')
  await page.press('Clean')
  const clean = { ...sorted, has_hitch: 'false', has_crash: 'false' }
  await asks('sessions/hitches', { ...firstPage, ...clean })
  await turnPage(clean)
  await page.types('Search session ID or user...', 'Mina\n')
  await asks('sessions/hitches', { ...firstPage, ...clean, search: 'Mina' })
  await page.sees('No sessions match. Try adjusting your filters.')
})
