import { useState } from 'react'
import type { ComponentProps } from 'react'
import { generatePath } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'

import type { CrashEvent, Event } from '../../../shared/api/crash-events/records.ts'
import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import type { PlaySession } from '../../../shared/api/play-sessions/records.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import type { CrashOptions } from '../../../studio/world/builders.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { DesktopChecker } from '../../foundation/platforms/platforms.ts'
import { DEFAULT_UUID } from '../../foundation/vocabulary/constants.ts'
import { crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { AnalyzeCrash } from '../../page-shell/frame/places.ts'
import { fill } from '../../page-shell/page-feature.tsx'
import type { PageFeature } from '../../page-shell/page-feature.tsx'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { crashes } from '../crashes.tsx'
import { timeSession } from './flight-recorder-tab.tsx'
import { Comment } from './general/comment.tsx'
import { GeneralTab } from './general/general-tab.tsx'
import { hasHardware } from './hardware.tsx'
import { cutIntoBlocks } from './long-text.tsx'
import { findMatches } from './search/find-matches.ts'
import { TabStateView } from './tab-state.tsx'
import { describeVideo } from './video.tsx'

async function openCrash(options: Partial<CrashOptions> = {}) {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = comet.build()
  addPlaySession(studio.world, build.row, ada)
  const crash = comet.crash('Lantern outlives its light', { build, ...options })
  const at = generatePath(crashPath.issue, { gameId: comet.id, issueId: crash.issueId })
  const openPage = (...others: PageFeature[]) => open([crashes, ...others], { as: ada, at })
  return { studio, openPage, gameId: comet.id, crash, event: crash.events[0]! }
}

const tabs = (state: string) =>
  [...document.querySelectorAll(`[role=tab]${state}`)].map(({ textContent }) => textContent)

test('the callstack is shown while other data is missing, and only unavailable tabs are disabled', async () => {
  shortenPauses()
  const { studio, openPage } = await openCrash({ isLive: true })
  studio.faults.every('GET */sessions/*', { status: 503 })
  const page = await openPage()
  await page.sees('Scene::Draw')
  await page.sees('Server error: ')
  await page.press('Hardware Information')
  studio.faults.clear()
  await page.press('Refresh')
  await page.sees('System architecture')
  expect(tabs(':disabled')).toEqual(['Crash Video'])
})

test('the assistant gets the ids of the open crash', async () => {
  const { studio, openPage, crash, event } = await openCrash()
  tenantOf(studio.world).defaultUserFlags = { kelvo_ai_assistant: true }
  const desktop = vi.spyOn(DesktopChecker, 'isDesktopApp').mockReturnValue(true)
  onTestFinished(() => desktop.mockRestore())
  const asked = vi.fn()
  const Probe = ({ find, ...told }: ComponentProps<typeof AnalyzeCrash>) => (
    <button type="button" onClick={() => void find().then((found) => asked({ ...told, ...found }))}>
      Analyze
    </button>
  )
  const page = await openPage({ parts: [fill(AnalyzeCrash, Probe)] })
  await page.press('Analyze')
  const { issueId, message } = crash
  const versionId = studio.world.builds.find(({ id }) => id === event.buildId)!.game_version_id
  await vi.waitFor(() =>
    expect(asked).toHaveBeenCalledWith({ issueId, message, versionId, eventId: event.id }),
  )
})

test('tabs and downloads without data are disabled', async () => {
  const { openPage } = await openCrash({ hasFiles: false, hardwareReport: '------\nSystem\n------\n x: 1\n' })
  const page = await openPage()
  await page.sees('Scene::Draw')
  const lacking = ['Crash Video', 'Hardware Information', 'Log', 'Crash Context']
  await vi.waitFor(() => expect(tabs(':disabled')).toEqual(lacking))
  await page.press('Download')
  const unusable = [...document.querySelectorAll('.menuRow[aria-disabled=true]')]
  expect(unusable.map(({ textContent }) => textContent)).toEqual(
    expect.arrayContaining(['Dump Files', 'XML Files', 'Log Files']),
  )
})

test('a log that is too long to show can be downloaded', async () => {
  const { studio, openPage } = await openCrash()
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  studio.faults.every('GET */game.log', { status: 200, headers: { 'content-length': String(2 ** 30) } })
  const page = await openPage()
  await page.press('Log')
  await page.sees('Crash Log is too long to be shown here')
  await page.press('Download Crash Log')
  await page.press('Download')
  await page.press('Log Files')
  const logs = open.mock.calls.filter(([address]) => String(address).includes('/game.log?'))
  expect(logs).toHaveLength(2)
})

test('a video that cannot be played can be downloaded', async () => {
  const { studio, open } = await startScreenTest()
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => opened.mockRestore())
  const crash = {
    is_live: false,
    video_url: 'https://files.test/crash.webm',
    keystroke_url: '',
  } as CrashEvent
  const state = describeVideo(crash, { data: true, error: null, read: () => {} })
  const page = await open(<TabStateView state={state} />, { as: studio.world.member('Ada Brandt', 'admin') })
  await vi.waitFor(() => {
    // The page replaces the player once while it starts, so repeat the event.
    document.querySelector('video')?.dispatchEvent(new Event('error'))
    expect(document.body.textContent).toContain('Crash video cannot be played here')
  })
  await page.press('Download Crash video')
  expect(opened.mock.lastCall?.[0]).toBe(crash.video_url)
})

test('dump files can be downloaded only if the game is an allowed symbol server', async () => {
  const { studio, openPage, gameId } = await openCrash()
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  // Dump files are refused until the tenant's settings are loaded. Leaving the page aborts that request.
  const untilKnown = (expected: number[]) => {
    const isKnown = () => {
      const answers = studio.requests.filter(
        ({ path }) => path.endsWith('/configs') && path.includes('/tenants/'),
      )
      expect(answers.map(({ status }) => status)).toEqual(expected)
      expect(document.querySelector('[title=Download] [aria-label=Loading]')).toBeNull()
    }
    return vi.waitFor(isKnown, { timeout: 60_000 })
  }
  const page = await openPage()
  await untilKnown([200])
  const downloadDump = async () => {
    await page.press('Download')
    await page.press('Dump Files')
  }
  await downloadDump()
  await page.press('Open Game Settings')
  expect(open.mock.lastCall?.[0]).toMatch(`/admin/games/${gameId}/settings/game-integration`)

  tenantOf(studio.world).config.allowed_symbol_servers = [gameId]
  await openPage()
  await untilKnown([200, 200])
  await downloadDump()
  await vi.waitFor(() => expect(open.mock.lastCall?.[0]).toMatch('/crash.dmp?'))
})

test('a log is searched in the filtered lines only', async () => {
  const { openPage } = await openCrash({ logLines: 60 })
  const page = await openPage()
  await page.press('Log')
  await page.types('Search Log', 'Comet starts')
  await page.sees('1/1')
  await page.types('Search Log', 'crash: error')
  await page.sees('1/1')
  document.querySelector<HTMLElement>('[role=checkbox]:not(:disabled)')!.click()
  await page.seesNot('Comet starts')
  await page.seesNot('1/1')
})

const COMMENT = 'Comment'

test('a comment survives a network error, and does not overwrite a newer comment without warning', async () => {
  const { studio, openPage, event } = await openCrash()
  const page = await openPage()
  await page.press('General')
  const field = () => document.querySelector<HTMLTextAreaElement>(`[aria-label=${COMMENT}]`)!
  const save = async (text: string) => {
    await page.types(COMMENT, text)
    field().focus()
    await page.press('Save')
  }

  studio.faults.next('PATCH *', { drop: true })
  await save('Seen twice')
  await page.sees('No internet connection')
  expect(field()).toMatchObject({ value: 'Seen twice', readOnly: false })
  await page.press('Save')
  await vi.waitFor(() => expect(event.comment).toBe('Seen twice'))

  await page.seesNot('Cancel')
  event.comment = 'Mine'
  await save('Seen three times')
  await page.sees('A colleague has changed the same meanwhile')
  // The newer comment is shown before the member can replace it.
  await page.sees('“Mine”')
  expect(event.comment).toBe('Mine')
  await page.press('Save')
  await vi.waitFor(() => expect(event.comment).toBe('Seen three times'))

  await page.seesNot('Cancel')
  studio.faults.next('PATCH *', { status: 403 })
  await save('Not mine to say')
  await page.sees('Forbidden access')
  expect(field()).toMatchObject({ value: 'Not mine to say', readOnly: true })
})

test('text that is being typed survives a reload of the crash, and does not overwrite a newer comment', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const { issueId, events } = comet.crash('Lantern outlives its light', { build: comet.build() })
  const [event] = events
  const asked = { namespace: 'northlight', gameId: comet.id, gameVersionId: 'v', issueId, eventId: event!.id }
  function Page() {
    const [saved, setSaved] = useState('')
    return (
      <>
        <Comment asked={asked} saved={saved} onSaved={setSaved} />
        <button type="button" onClick={() => setSaved(event!.comment)}>
          Read again
        </button>
      </>
    )
  }
  const page = await open(<Page />, { as: ada })
  const field = () => document.querySelector<HTMLTextAreaElement>(`[aria-label=${COMMENT}]`)!
  const value = () => field().value
  event!.comment = 'Seen'
  await page.press('Read again')
  await vi.waitFor(() => expect(value()).toBe('Seen'))
  await page.types(COMMENT, 'Seen twice')
  event!.comment = 'Looked into'
  await page.press('Read again')
  await page.press('Cancel')
  await vi.waitFor(() => expect(value()).toBe('Looked into'))
  await page.types(COMMENT, 'Seen twice')
  event!.comment = 'Mended'
  await page.press('Read again')
  await page.press('Save')
  await page.sees('“Mended”')
  expect([value(), event!.comment]).toEqual(['Seen twice', 'Mended'])
  const cancel = await page.find('Cancel')
  cancel.focus()
  cancel.click()
  await vi.waitFor(() => expect(value()).toBe('Mended'))
  await page.seesNot('Cancel')
  expect(document.activeElement).toBe(field())
})

test('links to the web console encode ids, and work without a build id', async () => {
  const { studio, open } = await startScreenTest()
  const session = { data: null, error: null, read: () => {} }
  const asked = { namespace: 'northlight', gameId: 'g', gameVersionId: 'v', issueId: 'i', eventId: 'e' }
  const crash = { build_id: DEFAULT_UUID, user_id: '../all?x#', platform_name: 'windows', comment: '' }
  await open(
    <GeneralTab
      asked={asked}
      event={{} as Event}
      crash={crash as CrashEvent}
      sessionId="../../s"
      session={session}
      onComment={() => {}}
    />,
    { as: studio.world.member('Ada Brandt', 'admin') },
  )
  const links = await vi.waitFor(() => {
    const found = [...document.querySelectorAll<HTMLAnchorElement>('dd a')]
    expect(found).toHaveLength(2)
    return found
  })
  expect(links.map(({ href }) => href.replace(/.*games/, ''))).toEqual([
    '/g/version/v/build/null/session/..%2F..%2Fs',
    '/g/user-crash/..%2Fall%3Fx%23',
  ])
})

const HOUR = '2027-01-11T10:'

test.each([
  { drops: ['00:20', '00:00'], expected: ['00:00', 60] },
  { drops: ['01:05', '00:30', '00:00'], expected: ['00:00', 95] },
  { drops: ['01:05'], startedAt: '00:05', expected: ['00:05', 90] },
  { drops: ['01:05'], startedAt: '00:05', seconds: 600, expected: ['00:05', 600] },
])(
  'a session with hitches at $drops has this start and length: $expected',
  ({ drops, startedAt, seconds, expected }) => {
    const hitches = drops.map((time) => ({ occurred_at: `${HOUR}${time}Z` }) as HitchListItem)
    const session = startedAt && {
      session_started_at: `${HOUR}${startedAt}Z`,
      configurations: { total_seconds: seconds },
    }
    const timed = timeSession((session || null) as PlaySession | null, hitches)
    expect(timed).toEqual({ started_at: `${HOUR}${expected[0]}Z`, duration_seconds: expected[1] })
  },
)

const section = (title: string) => `------\n${title}\n------\n  fact: 1\n`

test.each([
  { platform: 'windows', report: section('System'), expected: false },
  { platform: 'windows', report: section('System') + section('Display'), expected: true },
  { platform: 'windows', report: 'nothing with a title', expected: false },
  { platform: 'windows', report: '', expected: true },
  { platform: 'android', report: '', expected: false },
  { platform: 'ios', report: 'any text', expected: true },
])(
  '$platform with the report $report has hardware information: $expected',
  ({ platform, report, expected }) => {
    expect(hasHardware(platform, report)).toBe(expected)
  },
)

test.each([
  { search: '12', found: [[0, 0], [0, 2], [2, 1]] }, // prettier-ignore
  { search: 'A.B', found: [[1, 0]] }, // prettier-ignore
  { search: '', found: [] },
])('the search for "$search" finds $found', async ({ search, found }) => {
  const matches = await findMatches(['1212', 'a.b axb', '012'], search, [String])
  expect(matches.map(({ rowIndex, at }) => [rowIndex, at])).toEqual(found)
})

test.each(['', 'one line', 'ends with a break\n', `${'line\n'.repeat(450)}last`])(
  'cutting a text into blocks loses no character',
  (text) => {
    const blocks = cutIntoBlocks(text)
    expect(blocks.join('')).toBe(text)
    expect(blocks).toHaveLength(Math.ceil(text.split('\n').length / 200) - Number(text === ''))
  },
)
