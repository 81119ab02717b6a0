import { expect, onTestFinished, test } from 'vitest'

import { gamePath, hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { reportDateFilterHelper } from '../../widgets/screen/screen.ts'
import { click, find, findAll } from '../../widgets/testing.tsx'
import { startReports } from '../testing/start-reports.ts'

const dates = { startTime: expect.any(String) as string, endTime: expect.any(String) as string }
const firstPage = { ...dates, offset: '0', limit: '20' }

test('sorting keeps the page, and filtering goes back to page 1', async () => {
  const { drop, openAt, asks } = await startReports()
  for (let times = 0; times < 45; times++) drop({ level_name: 'Dock' })
  const page = await openAt(gamePath.hitches)
  await page.press('Next page')
  await page.press('Min FPS')
  const sorted = { ...firstPage, sortBy: 'min_fps:desc' }
  await asks('hitches', { ...sorted, offset: '20' })
  await page.press('All')
  await page.press('GPU')
  await asks('hitches', { ...sorted, bottleneck: 'GPU' })
  await page.press('GPU')
  await page.press('All')
  await asks('hitches', sorted)
  await page.types('Search FPS drop ID...', 'nothing\n')
  await page.sees('No FPS drops found')
})

test('both lists start with the last 14 days, whatever date filter other reports use', async () => {
  reportDateFilterHelper.setDateFilter('today')
  onTestFinished(() => localStorage.clear())
  const { openAt, asks } = await startReports()
  const startTime = reportDateFilterHelper.getDateRange('range14days').from
  const page = await openAt(`${hitchPath.list}?dates=invalid`)
  await asks('hitches', { ...firstPage, startTime })
  await page.press('Aggregated')
  await asks('hitches-aggregate', { ...dates, startTime })
  expect(reportDateFilterHelper.getDateFilter()).toBe('today')
})

test('a level links to its hitches, even if its name contains special characters', async () => {
  const { studio, drop, openAt, asks, callTo } = await startReports()
  const level = 'Dock & Pier/2 + "Quay"'
  drop({ level_name: level })
  drop({ level_name: '' })
  studio.faults.next(callTo('hitches-aggregate'), { status: 400 })
  const page = await openAt(hitchPath.aggregated)
  await page.sees('Failed to load data. Please try again.')
  await page.press('Refresh')
  await page.sees('Unknown Map')
  expect(findAll('tbody a')).toHaveLength(1)

  await page.press(level)
  await asks('hitches', { ...firstPage, level })
  await page.press(level)
  await page.press('All levels')
  await asks('hitches', firstPage)
  await page.sees('Unknown Map')
})

test('the link of a level keeps the selected dates', async () => {
  const { drop, openAt } = await startReports()
  drop({ level_name: 'Dock', occurred_at: new Date(Date.now() - 60 * 86_400_000).toISOString() })
  const page = await openAt(hitchPath.aggregated)
  await page.press('Last 14 days')
  await page.press('Last 90 days')
  await page.press('Dock')
  await page.press('View Clip')
  await page.sees('Last 90 days')
})

test('a click anywhere on a row opens the details of its hitch', async () => {
  const { drop, openAt } = await startReports()
  const { session_id: sessionId } = drop({ level_name: 'Dock' })
  const page = await openAt(hitchPath.list)
  await page.find('View Clip')
  for (const place of ['td button', 'td:not(:has(a, button))']) {
    click(find(place))
    await page.sees('Thread Breakdown')
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
    await page.seesNot('Thread Breakdown')
  }
  await page.press(sessionId.slice(0, 8))
  await page.sees('1 detected')
})
