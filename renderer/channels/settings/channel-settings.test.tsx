import { expect, test, vi } from 'vitest'

import type { ScheduledPlaytest } from '../../../shared/api/channels/records.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { schedulesOf } from '../../../studio/world/playtest-course.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

test('a channel is renamed, protected from auto-deletion and archived, and each change keeps the earlier ones', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly', { public: false, created_by: ada.userId }).subscribe(ada)
  nightly.admit(studio.world.member('Luis Ferreira', 'user'))
  const { viewers } = structuredClone(nightly.row)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })

  await page.press('Channel settings')
  await page.press('Edit Channel name')
  await page.types('Channel Name*', 'Daily')
  studio.faults.next('PUT */channels/*', { status: 409 })
  await page.press('Save')
  await page.sees('Channel name already exists')
  await page.press('Save')
  await page.sees('Channel name updated')
  await page.seesNot('Nightly')

  await page.press('Settings')
  await page.press('Disable auto-delete')
  await page.sees('Disable auto-delete is enable for Daily')
  expect(nightly.row).toMatchObject({ name: 'Daily', disable_auto_deletion: true })

  await page.press('About')
  await page.press('Archive channel for everyone')
  await page.press('Yes')
  await page.sees('ARCHIVED1')
  await page.seesNot('Channel Settings')
  expect(nightly.row).toMatchObject({ name: 'Daily', disable_auto_deletion: true, archived: true, viewers })
  expect(viewers).toHaveLength(1)
})

test('a new name and a description that a colleague saves at the same moment are both kept', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('Channel settings')
  await page.press('Edit Channel name')
  await page.types('Channel Name*', 'Daily')
  await page.press('Save')
  await page.sees('Channel name updated')
  // The colleague's hub has read the channel before the renaming, so it sends the old name too.
  Object.assign(nightly.row, { name: 'Nightly', description: 'Built by hand' })
  await vi.waitFor(() => expect(nightly.row.name).toBe('Daily'))
  expect(nightly.row.description).toBe('Built by hand')
  await page.sees('Built by hand')
})

test('a dialog that was closed early does not close the next one when its request ends', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly', { archived: true }).subscribe(ada)
  const at = `/games/${comet.id}/channels/distributionArchived/${nightly.id}`
  const page = await open(channels, { as: ada, at })
  const deletion = Promise.withResolvers<void>()
  await page.press('Delete')
  studio.faults.next(`GET */channels/${nightly.id}`, { until: deletion.promise })
  await page.press('Delete', { inDialog: true })
  await page.press('Cancel')
  await page.press('Channel settings')
  nightly.row.archived = false
  deletion.resolve()
  await page.sees('A colleague has changed this meanwhile')
  const renaming = Promise.withResolvers<void>()
  await page.press('Edit Channel name')
  await page.types('Channel Name*', 'Daily')
  studio.faults.next('PUT */channels/*', { until: renaming.promise })
  await page.press('Save')
  await page.press('Cancel')
  await page.press('Edit Description')
  renaming.resolve()
  await page.sees('Channel name updated')
  await page.types('Description', 'Every night')
  await page.press('Save')
  await page.sees('Channel description updated')
  expect(nightly.row).toMatchObject({ name: 'Daily', description: 'Every night' })
})

test('members are told that a name was refused, even after they have closed its dialog', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('Channel settings')
  await page.press('Edit Channel name')
  await page.types('Channel Name*', 'Daily')
  const answer = Promise.withResolvers<void>()
  studio.faults.next('PUT */channels/*', { status: 409, until: answer.promise })
  await page.press('Save')
  await page.press('Cancel')
  answer.resolve()
  await page.sees('Channel name already exists')
})

test('people with access to a private channel are listed by name and can be removed', async () => {
  const { studio, open } = await startScreenTest()
  const [ada, luis] = [
    studio.world.member('Ada Brandt', 'admin'),
    studio.world.member('Luis Ferreira', 'user'),
  ]
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly', { public: false, created_by: ada.userId })
  nightly.subscribe(ada)
  nightly.admit(luis)
  // More people than fit into one request.
  for (let at = 1; at <= 21; at++) nightly.admit(studio.world.member(`Tester ${at}`, 'qa'))
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('Channel settings')
  // The field to add others also searches, so two requests fail.
  studio.faults.next('GET */users/search', { status: 400 }, 2)
  await page.press('Access (22)')
  // If the names cannot be read, the list shows an error instead of nobody.
  await page.press('Refresh', { inDialog: true })
  await page.sees('Owner')
  await page.sees('Tester 21')
  await page.press('Remove Luis Ferreira')
  await page.sees('Do you really want to revoke the access?')
  // A colleague saves the channel at the same moment, with its old list of viewers.
  const before = [...nightly.row.viewers]
  const removals = () => studio.requests.filter(({ method }) => method === 'DELETE')
  await page.press('Delete')
  await vi.waitFor(() => expect(removals()[0]?.status).toBe(204))
  nightly.row.viewers = before
  await page.sees('Successfully remove Luis Ferreira')
  await vi.waitFor(() => expect(removals()).toHaveLength(2))
  await page.find('Access (21)')
  expect(nightly.row.viewers.map(({ user_id }) => user_id)).not.toContain(luis.userId)
})

test('if the search for members fails, the typed address is not offered as an external user', async () => {
  const { studio, open } = await startScreenTest()
  const { world, faults } = studio
  tenantOf(world).featureFlags.kelvo_connect = true
  const [ada, mina] = [world.member('Ada Brandt', 'admin'), world.member('Mina Okafor', 'qa')]
  const comet = world.game('Comet')
  const nightly = comet.channel('Nightly', { public: false, created_by: ada.userId }).subscribe(ada)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('Channel settings')
  await page.press('Access (0)')
  const field = 'Add people and groups'
  await page.types(field, 'one@fair.example')
  await page.sees('External User')
  await page.press('Clear')
  await vi.waitFor(async () => {
    await page.press(field)
    expect(document.body.textContent).toContain('Mina Okafor')
  })
  faults.next('GET */users/search', { status: 400 })
  await page.types(field, mina.emailAddress)
  await page.sees('Invalid request')
  expect(document.body.textContent).not.toContain('External User')
})

test('repeated playtests are described in words and can be ended', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const schedule: ScheduledPlaytest = {
    id: 'every-other-monday',
    name: 'Monday',
    description: '',
    game_id: comet.id,
    channel_id: comet.channel('Source').id,
    created_by: ada.userId,
    public: true,
    dtstart: 'DTSTART:20270104T180000Z',
    rrule: 'RRULE:FREQ=WEEKLY;BYDAY=MO;INTERVAL=2',
    build_snapshot_delta_seconds: 5400,
    playtest_duration_seconds: 3600,
  }
  schedulesOf(studio.world).push(schedule)
  const nightly = comet.channel('Nightly', { schedule_id: schedule.id })
  nightly.subscribe(ada)
  const page = await open(channels, { as: ada, at: `/games/${comet.id}/channels/distribution/${nightly.id}` })
  await page.press('Channel settings')
  await page.press('Settings')
  await page.sees('Capture build time: 1.5 hour(s)')
  await page.press('Remove this recurring event')
  await page.press('Yes')
  await page.sees('"Nightly" removed')
  expect(schedulesOf(studio.world)).toEqual([])
})
