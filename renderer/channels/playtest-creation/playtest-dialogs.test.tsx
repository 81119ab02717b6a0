import { expect, test, vi } from 'vitest'

import { schedulesOf } from '../../../studio/world/playtest-course.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { CreatePlaytestDialog, CreateScheduledPlaytestDialog } from './playtest-creation.ts'

type Dialog = typeof CreatePlaytestDialog

async function openDialog(CreateDialog: Dialog, { followed = 0, isPublic = false } = {}) {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly', { public: isPublic })
  for (let at = 1; at <= followed; at++) comet.playtest(`Playtest ${at}`).subscribe(ada)
  const onClose = vi.fn()
  const channel: ChannelDetail = structuredClone(nightly.row)
  const Page = () => <CreateDialog channel={channel} onClose={onClose} />
  const page = await open(
    { gameRoutes: [{ path: '/games/:gameId/new', Component: Page }] },
    {
      as: ada,
      at: `/games/${comet.id}/new`,
    },
  )
  const findPlaytest = () => studio.world.channels.find(({ name }) => name === 'Fair')
  return { studio, page, ada, comet, nightly, onClose, findPlaytest }
}

test('a quick playtest is created, and the member is subscribed to it', async () => {
  const { studio, page, ada, comet, onClose, findPlaytest } = await openDialog(CreatePlaytestDialog)
  await page.sees('Private Playtest')
  await page.press('Create')
  await page.sees('Channel name cannot be empty')
  await page.types('Channel name*', 'Fair')
  await page.seesNot('Channel name cannot be empty')
  studio.faults.next('POST */playtests', { status: 409, body: { errorCode: 1, errorMessage: 'Taken' } })
  await page.press('Create')
  await page.sees('Taken')
  await page.press('Create')
  await page.sees('"Fair" channel Created')
  await page.sees(`at /games/${comet.id}/channels/playtest/${findPlaytest()?.id}`)
  expect(onClose).toHaveBeenCalledOnce()
  expect(findPlaytest()).toMatchObject({ public: false, description: '', playtest: { state: 'upcoming' } })
  expect(studio.world.subscriptions).toContainEqual({ channel_id: findPlaytest()?.id, user_id: ada.userId })
})

test('a playtest is created even if subscribing to it fails', async () => {
  const { studio, page, comet, onClose, findPlaytest } = await openDialog(CreatePlaytestDialog)
  await page.types('Channel name*', 'Fair')
  studio.faults.next('POST */subscribe', { status: 400, body: { errorCode: 1, errorMessage: 'Full' } })
  await page.press('Create')
  await page.sees('Full')
  await page.sees(`at /games/${comet.id}/channels/playtest/${findPlaytest()?.id}`)
  expect(onClose).toHaveBeenCalledOnce()
})

test('no public playtest is created from a channel that has just become private', async () => {
  const { page, nightly, findPlaytest } = await openDialog(CreatePlaytestDialog, { isPublic: true })
  await page.sees('Public Playtest')
  await page.types('Channel name*', 'Fair')
  nightly.row.public = false
  await page.press('Create')
  await page.sees('A colleague has changed this meanwhile')
  expect(findPlaytest()).toBeUndefined()
})

test('a playtest repeats as chosen in the form', async () => {
  const { studio, page, comet, findPlaytest } = await openDialog(CreateScheduledPlaytestDialog)
  await page.types('Channel name*', 'Fair')
  const dayAfterTomorrow = new Date(Date.now() + 2 * 86_400_000)
  for (const field of ['Start date*', 'End date*']) {
    await page.press(field)
    await pickDay(dayAfterTomorrow)
  }
  for (const [field, hour] of [
    ['Start time*', 'Hour 3'],
    ['End time*', 'Hour 5'],
  ] as const) {
    await page.press(field)
    await page.press(hour)
    await page.press(field)
  }
  await page.press('Does not repeat')
  await page.press('Repeat')
  await page.press('Done')
  await page.sees('Repeat every 1 week on')
  // The studio saves the schedule, but its answer gets lost.
  studio.faults.next('POST */playtest-schedules', { cutAfterBytes: 0 })
  await page.press('Create')
  await vi.waitFor(() => expect(schedulesOf(studio.world)).toHaveLength(1))
  await page.press('Create')
  await page.sees('"Fair" channel Created')
  await page.sees(`at /games/${comet.id}/channels/playtest/${findPlaytest()?.id}`)
  const [schedule] = schedulesOf(studio.world)
  expect(schedule).toMatchObject({ playtest_duration_seconds: 7200, build_snapshot_delta_seconds: 3600 })
  const begins = new Date(findPlaytest()!.playtest!.start_time!)
  expect([begins.getDate(), begins.getHours()]).toEqual([dayAfterTomorrow.getDate(), 15])
})

/** If this month is nearly over, the day is in the next one. */
async function pickDay(date: Date) {
  if (date.getMonth() !== new Date().getMonth()) {
    document.querySelector<HTMLElement>('.rdp-button_next')?.click()
  }
  const selector = `[data-day="${date.toLocaleDateString('sv')}"] button`
  await vi.waitFor(() => document.querySelector<HTMLElement>(selector)!.click())
}
