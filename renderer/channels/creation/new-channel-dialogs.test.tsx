import { expect, test, vi } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { LinkFollower } from '../../page-shell/links/links.ts'
import { ANSWER_STEP_MS, shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { act } from '../../widgets/testing.tsx'
import { channels } from '../channels.tsx'

async function startCreating({ hasConnect = false, followed = 0 } = {}) {
  const { studio, open, openLink } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const mina = world.member('Mina Okafor', 'qa')
  const comet = world.game('Comet')
  for (let at = 1; at <= followed; at++) comet.channel(`Channel ${at}`).subscribe(ada)
  tenantOf(world).featureFlags.kelvo_connect = hasConnect
  const at = `/games/${comet.id}/elsewhere`
  const page = await open({ parts: channels.parts! }, { as: ada, at, providers: [LinkFollower] })
  await page.press('Create a Distribution Channel')
  const findChannel = () => world.channels.find(({ name }) => name === 'Fair')
  return { studio, page, openLink, ada, mina, comet, findChannel }
}

test('a member creates a private channel, is subscribed to it and gives others access', async () => {
  const { studio, page, ada, mina, comet, findChannel } = await startCreating()
  await page.types('Channel name*', 'Fair')
  await page.press('Private (Visible to assigned user groups or individuals)')
  studio.faults.next('POST */channels', { status: 409 })
  await page.press('Create')
  await page.sees('Channel name already exists')
  await page.press('Create')
  await page.sees('Assign Access to "Fair"')
  await page.sees(`at /games/${comet.id}/channels/distribution/${findChannel()?.id}`)
  expect(findChannel()).toMatchObject({ public: false, external_share: false, description: '' })

  await page.types('Add people and groups', 'Mina')
  await page.choose('Mina Okafor')
  await page.sees('Owner')
  await page.press('Add')
  await page.seesNot('Owner')
  expect(findChannel()?.viewers.map(({ user_id }) => user_id)).toEqual([ada.userId, mina.userId])
  await page.sees('DISTRIBUTION1')
})

test('a channel is shared with each outsider, and a second try repeats only the failed invitations', async () => {
  const { studio, page } = await startCreating({ hasConnect: true })
  await page.types('Channel name*', 'Fair')
  await page.press('Share with external users')
  await page.press('Create')
  await page.sees('Add People to  “Fair”')

  const field = 'e.g. John, john@example.com'
  await page.types(field, 'one@fair.example\n')
  await page.sees('one@fair.example')
  // The last address needs no Enter.
  await page.types(field, 'two@fair.example')
  const add = await page.find('Add')
  act(() => add.focus())
  studio.faults.next('POST */share', { status: 400, body: { errorCode: 1, errorMessage: 'No' } })
  await page.press('Add')
  await page.sees('Failed to share to some users')
  await page.sees('two@fair.example')
  await page.press('Add')
  await page.sees('All users are added.')
  const invited = studio.requests.filter(({ path }) => path.endsWith('/share'))
  expect(invited.map(({ body }) => body)).toEqual(
    ['one', 'two', 'one'].map((name) => ({ emails: [`${name}@fair.example`] })),
  )
  await page.press('Ok')
  await page.seesNot('All users are added.')
})

test('creating a channel times out if the studio never answers, and can be tried again', async () => {
  const { studio, page, findChannel } = await startCreating()
  await page.types('Channel name*', 'Fair')
  studio.faults.next('POST */channels', { until: new Promise(() => {}) })
  shortenPauses(ANSWER_STEP_MS, ANSWER_STEP_MS)
  await page.press('Create')
  await page.sees('The server does not answer')
  vi.restoreAllMocks()
  await page.press('Create')
  await page.sees('DISTRIBUTION1')
  expect(findChannel()).toBeDefined()
})

test.each([
  ['a colleague', 'distribution'],
  ['the same member', 'playtest'],
] as const)(
  'after a lost connection, a name that %s has used (type: %s) is still refused',
  async (by, type) => {
    const { studio, page, ada, mina, comet } = await startCreating()
    const created_by = by === 'a colleague' ? mina.userId : ada.userId
    if (type === 'playtest') comet.playtest('Fair', 'upcoming', { created_by })
    else comet.channel('Fair', { created_by })
    await page.types('Channel name*', 'Fair')
    studio.faults.next('POST */channels', { drop: true })
    await page.press('Create')
    await page.sees('socket hang up')
    await page.press('Create')
    await page.sees('Channel name already exists')
  },
)

test("when the member's list is full, a new channel is refused without a request", async () => {
  const { page, findChannel } = await startCreating({ followed: 50 })
  await page.sees('DISTRIBUTION50')
  await page.types('Channel name*', 'Fair')
  await page.press('Create')
  await page.sees('Unable to Create')
  await page.press('Close')
  await page.seesNot('Unable to Create')
  expect(findChannel()).toBeUndefined()
})

test('the dialog for a new channel closes when a link leads to another game', async () => {
  const { studio, page, openLink } = await startCreating()
  const harbor = studio.world.game('Harbor')
  await page.types('Channel name*', 'Fair')
  openLink(`kelvo-hub://redirect-page/games/${harbor.id}`)
  await page.sees(`at /games/${harbor.id}/channels/discover`)
  await page.seesNot('Visibility')
})
