import { useState } from 'react'
import type { ComponentProps } from 'react'
import { generatePath } from 'react-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { DesktopChecker } from '../../foundation/platforms/platforms.ts'
import { crashPath, gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { AnalyzeCrash } from '../../page-shell/frame/places.ts'
import { fill } from '../../page-shell/page-feature.tsx'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { click, find } from '../../widgets/testing.tsx'
import { crashes } from '../crashes.tsx'
import { CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY } from './remembered-query.ts'

beforeEach(() => localStorage.clear())

/** Stands in for the assistant's button and shows what the assistant would get. */
function Probe({ issueId, message, find }: ComponentProps<typeof AnalyzeCrash>) {
  const [found, setFound] = useState('')
  const look = async () => setFound(JSON.stringify({ issueId, message, ...(await find()) }))
  return (
    <button type="button" onClick={() => void look()}>
      {found || `Analyze ${message}`}
    </button>
  )
}
const assistant = { parts: [fill(AnalyzeCrash, Probe)] }

async function openLists(path: string, search = '') {
  const { studio, open } = await startScreenTest()
  tenantOf(studio.world).defaultUserFlags = { kelvo_ai_assistant: true }
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = comet.build()
  comet.crash('Lantern outlives its light', { build, times: 21 })
  const rare = comet.crash('Ferry has no dock', { build, times: 2, isLive: true })
  const gameId = comet.id

  /** Checks the last request for a list. The dates may have any value. */
  const asks = (list: 'issues' | 'events', question: Record<string, string>) =>
    vi.waitFor(() => {
      const { query } = studio.requests.findLast(({ path: at }) => at.endsWith(`/${list}`))!
      const dates = { startTime: expect.any(String) as string, endTime: expect.any(String) as string }
      expect(query).toEqual({ limit: '20', offset: '0', ...dates, ...question })
    })
  const page = await open([crashes, assistant], { as: ada, at: generatePath(path, { gameId }) + search })
  return { studio, page, asks, gameId, rare }
}

test('issues are sorted by frequency at first, and each filter or order goes back to page 1', async () => {
  const { page, asks, studio } = await openLists(gamePath.crash)
  await page.sees('Lantern outlives its light')
  const active = { status: 'active' }
  await asks('issues', { ...active, sortBy: 'crashes:desc' })

  await page.press('Users')
  await asks('issues', { ...active, sortBy: 'users:desc' })
  await page.press('Users')
  await asks('issues', { ...active, sortBy: 'users:asc' })
  await page.press('All Environments')
  await page.press('Live Crashes')
  await asks('issues', { ...active, sortBy: 'users:asc', isLive: 'true' })
  await page.seesNot('Lantern outlives its light')
  await page.sees('Ferry has no dock')

  await page.press('Refresh')
  await asks('issues', { ...active, sortBy: 'users:asc', isLive: 'true', forceFetch: 'true' })
  studio.faults.next('GET *issues', { status: 400 })
  await page.press('Last 14 days')
  await page.press('Last 7 days')
  // After an error, the list shows the error and not "No data".
  await page.sees('Invalid request')
  studio.faults.next('GET *issues', { status: 404 })
  await page.press('Refresh')
  await page.sees('No data')
  await page.press('Refresh')
  await page.sees('Ferry has no dock')
})

test('a search lists single crashes, but not those whose issue can’t be loaded', async () => {
  const { page, asks, studio, rare, gameId } = await openLists(crashPath.issues, '?sortBy=users:asc&page=3')
  await page.types('Search version or crash', 'has\n')
  await page.sees('Ferry has no dock')
  await asks('events', { gameId, platform: '', search: 'has' })

  studio.faults.every(`GET *issues/${rare.issueId}`, { status: 404 })
  await page.types('Search version or crash', '')
  await page.sees('Lantern outlives its light')
  await page.seesNot('Ferry has no dock')
  await page.press('Next page')
  await asks('events', { gameId, platform: '', search: '', offset: '20' })
})

test('a platform from a link can be deselected, even if the studio doesn’t have it', async () => {
  const search = '?sortBy=users:asc&platforms=windows-editor-ue5'
  const { page, asks } = await openLists(crashPath.issues, search)
  await asks('issues', { sortBy: 'users:asc', platform: 'windows-editor-ue5' })
  await page.press('windows-editor-ue5')
  const box = await vi.waitFor(() => find('[role=checkbox][aria-checked=true]'))
  click(box)
  await asks('issues', { sortBy: 'users:asc' })
  await page.sees('All Platforms')
})

test('a slow issue only delays its own crashes', async () => {
  const { page, studio, rare } = await openLists(crashPath.issues)
  studio.faults.every(`GET *issues/${rare.issueId}`, { delayMs: 60_000 })
  await page.press('Events')
  await page.sees('Lantern outlives its light')
  await page.seesNot('Ferry has no dock')
})

test('without other filters, the list restores those of the last visit', async () => {
  const kept = 'page=1&isLive=true&sortBy=users%3Aasc'
  localStorage.setItem(CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY, kept)
  const { page } = await openLists(crashPath.issues, '?page=1&sortBy=crashes:desc&status=active')
  await page.sees('Ferry has no dock')
  await page.seesNot('Lantern outlives its light')
  await page.press('Events')
  await page.sees('Platform / Version')
  expect(localStorage.getItem(CRASH_ISSUE_PAGE_LOCAL_STORAGE_KEY)).toBe(kept)
})

test.each([crashPath.issues, crashPath.events])(
  'the assistant gets the ids of the crash at %s',
  async (path) => {
    const desktop = vi.spyOn(DesktopChecker, 'isDesktopApp').mockReturnValue(true)
    onTestFinished(() => desktop.mockRestore())
    const { page, rare } = await openLists(path)
    await page.press('Analyze Ferry has no dock')
    await page.sees(`{"issueId":"${rare.issueId}","message":"Ferry has no dock","versionId":"`)
    await page.sees(`"eventId":"${rare.events[0]!.id}"}`)
  },
)
