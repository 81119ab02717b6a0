import type { ReactNode } from 'react'
import { generatePath, Link } from 'react-router'
import { expect, test, vi } from 'vitest'

import { useAIAssistantContext } from '../../foundation/state/state.ts'
import { crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { crashes } from '../crashes.tsx'

const EVENTS = 'GET *issues/*/events'

function ShowAssistantView({ children }: { children: ReactNode }) {
  const { type, name, id } = useAIAssistantContext().context ?? {}
  return (
    <>
      {children}
      <p>{[type, name, id].join(' ')}</p>
      <Link to="?startTime=2027-01-01T12:00:00Z&endTime=2027-01-02T12:00:00Z">Other dates</Link>
    </>
  )
}

async function openIssue({ times = 45, eventAt = -1 } = {}) {
  const { studio, open, clock } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const old = comet.version('1.0').build({ name: 'old' })
  const crash = comet.crash('Lantern outlives\nits light on the quay', {
    build: comet.version('2.0').build(),
    times,
  })
  crash.events.at(-1)!.buildId = old.id
  const openWith = (query: Record<string, string>) => {
    const path = generatePath(crashPath.issue, { gameId: comet.id, issueId: crash.issueId })
    const at = `${path}?${new URLSearchParams(query)}`
    return open(crashes, { as: ada, at, providers: [ShowAssistantView] })
  }
  const openEvent = (eventId: string) => openWith(eventId ? { eventId } : {})
  const page = await openEvent(crash.events[eventAt]?.id ?? '')
  /** Waits until the crash at this position is selected in the list. */
  const isOpen = (at: number) =>
    vi.waitFor(() => {
      const [chosen] = document.querySelectorAll('li:has([aria-current=true])')
      expect(chosen?.getAttribute('data-index')).toBe(String(at))
    })
  /** Waits for a request for the list that has no response yet. */
  const isWaiting = () =>
    vi.waitFor(() => {
      const waiting = studio.requests.filter(({ path, status }) => path.endsWith('/events') && !status)
      expect(waiting).not.toEqual([])
    })
  return { studio, clock, page, crash, isOpen, isWaiting, openEvent, openWith }
}

test('opens the crash from the URL wherever it is in the list, or the first one if it is gone', async () => {
  const { isOpen, isWaiting, openEvent, studio, clock } = await openIssue({ eventAt: 42 })
  await isOpen(42)
  await openEvent('gone')
  await isOpen(0)

  // An error ends the search, and the member can retry.
  studio.faults.next(EVENTS, { delayMs: 1000 })
  const page = await openEvent('gone')
  await isWaiting()
  const isBack = studio.faults.every(EVENTS, { status: 400 })
  await clock.advance(1000)
  await isOpen(0)
  await page.sees('45 Events')
  isBack()
  await page.press('Retry')
  await page.seesNot('Retry')
})

test('choosing a version lists only its crashes', async () => {
  const { page, isOpen } = await openIssue({ times: 3 })
  await page.sees('3 Events')
  await page.press('All Version')
  await page.press('1.0')
  await page.sees('1 Events')
  await page.press('1.0')
  await page.press('All Version')
  await page.sees('3 Events')
  // The crash of version 1.0 is still open.
  await isOpen(2)
})

test('choosing a version that lacks the open crash opens its newest crash at once', async () => {
  const { page, isOpen, studio, clock, isWaiting } = await openIssue({ eventAt: 44 })
  await isOpen(44)
  studio.faults.every(EVENTS, { delayMs: 1000 })
  await page.press('All Version')
  await page.press('2.0')
  await isWaiting()
  await clock.advance(1000)
  // The following pages have not loaded yet.
  await isOpen(0)
})

test('the date picker starts with the dates from the URL, also after a link to the same issue', async () => {
  const { openWith } = await openIssue({ times: 1 })
  const page = await openWith({ startTime: '2027-01-04T12:00:00Z', endTime: '2027-01-06T12:00:00Z' })
  await page.press('Dates')
  await page.sees('04 Jan 2027 - 06 Jan 2027')
  await page.press('Other dates')
  await page.seesNot('04 Jan 2027')
  await page.press('Dates')
  await page.sees('01 Jan 2027 - 02 Jan 2027')
})

test('the affected users are listed', async () => {
  const { page } = await openIssue({ times: 3 })
  await page.press('3')
  await page.sees('WORKSTATION-03')
  await page.press('Close')
  await page.seesNot('WORKSTATION-03')
})

test('a failed issue can be reloaded, and the assistant gets the ids of the open crash', async () => {
  const { studio, openEvent, crash } = await openIssue({ times: 1 })
  const isRead = () => studio.requests.some(({ path, status }) => status && path.endsWith(crash.issueId))
  await vi.waitFor(() => expect(isRead()).toBe(true))
  studio.faults.next(`GET *issues/${crash.issueId}`, { status: 400 })
  const page = await openEvent('')
  await page.press('Refresh')
  await page.sees('Lantern outlives\nits light on the quay')
  const { id, buildId } = crash.events[0]!
  const versionId = studio.world.builds.find((build) => build.id === buildId)!.game_version_id
  await page.sees(
    `Crash Lantern outlivesits light on t... versionId:${versionId},issueId:${crash.issueId},eventId:${id}`,
  )
})
