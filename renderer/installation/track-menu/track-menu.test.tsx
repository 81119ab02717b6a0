import type { ComponentType } from 'react'
import { expect, test, vi } from 'vitest'

import { addPreset } from '../../../studio/services/config.ts'
import type { BuildRow } from '../../../studio/world/rows.ts'
import { launchArgumentProxy } from '../../foundation/proxies/proxies.ts'
import { saveUserSelectedGame } from '../../page-shell/game-choice/selected-game.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { find, findAll } from '../../widgets/testing.tsx'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import type { CardInstallation } from '../card-builds.ts'
import { makeKnown } from '../samples/make-known.ts'
import { areSameStatuses, toggleBuildStatus } from './build-statuses.ts'
import { CardStatusesDialog } from './card-statuses.tsx'
import { CopyHeadToOtherDialog } from './copy-head.tsx'
import { DeleteTrackDialog } from './delete-track.tsx'
import { MoveToChannelDialog } from './move-to-channel.tsx'
import { PrePostScriptDialog } from './pre-post-script.tsx'
import { RenameTrackDialog } from './rename-track.tsx'
import { SetLaunchArgumentDialog } from './set-launch-arguments.tsx'
import { makeShareLink } from './share-link.ts'
import { TrackHistoryDialog } from './track-history.tsx'
import { UpdateHeadTrackDialog } from './update-head.tsx'

/** A Windows track whose head is "Second". The build before it, "First", is still installed here. */
async function startTrackTest() {
  const test = await startScreenTest()
  const { studio, open } = test
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = (name: string, platform = 'windows') => comet.build({ name, platform })
  const [first, second] = [build('First'), build('Second')]
  const nightly = comet.channel('Nightly').subscribe(ada)
  const track = nightly.track('Desktop', first, second)
  await saveUserSelectedGame(ada.userId, comet.row)

  const head: BuildRow = second.row
  const installation: CardInstallation = {
    gameInfo: { namespace: studio.world.namespace, game: comet.row },
    target: 'windows::x64',
    track: track.row,
    channel: nightly.row,
    controlReference: null,
    current: { ...makeKnown({ state: 'ready' }).installation.current!, build: first.row },
    before: null,
    records: 'known',
    destination: {
      build: head,
      version: { id: head.game_version_id, version_string: head.game_version_name },
      buildInfoBasicStatusPair: null,
      smartBuildManifest: null,
    },
  }
  const onClose = vi.fn()
  const trackForceUpdate = vi.fn()
  return {
    ...test,
    comet,
    first,
    head,
    build,
    nightly,
    track,
    onClose,
    trackForceUpdate,
    /** The dialog gets a copy of the track, so it does not see what colleagues change afterwards. */
    openDialog: (Dialog: ComponentType<TrackDialogProps>) =>
      open(<Dialog {...{ track: structuredClone(track.row), installation, trackForceUpdate, onClose }} />, {
        as: ada,
      }),
  }
}

/** The page that a test has opened. */
type Page = Awaited<ReturnType<Awaited<ReturnType<typeof startTrackTest>>['openDialog']>>

const openList = async (page: Page, name: string) =>
  (await page.find(name)).dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
const choose = (option: string) => vi.waitFor(() => find('[role=option]', option).click())
const heads = ({ row }: { row: { builds: { build_id: string }[] } }) =>
  row.builds.map(({ build_id }) => build_id)

test('a refused name stays in its field, with the reason below it', async () => {
  const { studio, track, openDialog, onClose, trackForceUpdate } = await startTrackTest()
  studio.faults.next('PUT *', { status: 409, body: { errorMessage: 'There is such a track' } })
  const page = await openDialog(RenameTrackDialog)
  await page.types('Track name*', 'Laptop\n')
  await page.sees('There is such a track')
  expect(onClose).not.toHaveBeenCalled()
  await page.press('Save')
  await page.sees('Track updated')
  expect(track.row.name).toBe('Laptop')
  // The error also reloads the tracks, since it may be due to a colleague's change.
  expect([onClose, trackForceUpdate].map(({ mock }) => mock.calls.length)).toEqual([1, 2])
})

test('the dialog closes if a colleague has deleted the track', async () => {
  const { studio, openDialog, onClose } = await startTrackTest()
  const page = await openDialog(RenameTrackDialog)
  studio.world.tracks = []
  await page.types('Track name*', 'Laptop\n')
  await page.sees('A colleague has deleted this meanwhile')
  expect(onClose).toHaveBeenCalledOnce()
})

test("saving a script keeps a colleague's changes, and replaces their script only on the second try", async () => {
  const { track, openDialog } = await startTrackTest()
  const page = await openDialog(PrePostScriptDialog)
  Object.assign(track.row, { name: 'Laptop', post_script: './report' })
  await page.types('Pre script', './prepare')
  await page.press('Save')
  await page.sees('Track updated')
  expect(track.row).toMatchObject({ name: 'Laptop', pre_script: './prepare', post_script: './report' })

  await openDialog(PrePostScriptDialog)
  track.row.pre_script = './prepare --all'
  await page.types('Pre script', './prepare --fast')
  await page.press('Save')
  await page.sees('A colleague has changed the same meanwhile')
  expect(track.row.pre_script).toBe('./prepare --all')
  await page.press('Save')
  await vi.waitFor(() => expect(track.row.pre_script).toBe('./prepare --fast'))
})

test('a track that a colleague has moved to another channel is not deleted there', async () => {
  const { studio, comet, track, openDialog, onClose, trackForceUpdate } = await startTrackTest()
  const page = await openDialog(DeleteTrackDialog)
  track.row.channel_id = comet.channel('Weekly').id
  await page.press('Delete')
  await page.sees('A colleague has changed this meanwhile')
  expect(studio.world.tracks).toContain(track.row)
  expect([onClose, trackForceUpdate].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('a build of the history can become the head again, unless a colleague has changed the head', async () => {
  const { build, track, openDialog, onClose, trackForceUpdate } = await startTrackTest()
  const [second, first] = heads(track)
  const page = await openDialog(TrackHistoryDialog)
  await page.press('Set as head')
  await page.press('Change')
  await page.sees('Head of track updated')
  expect(heads(track)).toEqual([first, second, first])
  await vi.waitFor(() => expect(findAll('[role=dialog] li').length).toBe(3))
  expect(findAll('[role=dialog] li')[0]?.textContent).toContain('First')
  expect([onClose, trackForceUpdate].map(({ mock }) => mock.calls.length)).toEqual([0, 1])

  const mended = build('Mended')
  track.add(mended)
  await page.press('Set as head')
  await page.press('Change')
  await page.sees('A colleague has changed this meanwhile')
  expect(heads(track)[0]).toBe(mended.id)
  await vi.waitFor(() => expect(findAll('[role=dialog] li')[0]?.textContent).toContain('Mended'))
})

test('the head is chosen among the version’s builds for the track’s platform, including the installed one', async () => {
  const { first, build, track, openDialog } = await startTrackTest()
  build('Console', 'ps5')
  const page = await openDialog(UpdateHeadTrackDialog)
  await vi.waitFor(async () => {
    await openList(page, '*Build')
    expect(findAll('[role=option]').map(({ textContent }) => textContent)).toContain('First')
  })
  expect(findAll('[role=option]', 'Console')).toEqual([])
  // Nothing has changed yet, even though an older build is installed.
  expect(find('button', 'Update').matches(':disabled')).toBe(true)
  await choose('First')
  await page.press('Update')
  await page.sees('Head updated')
  expect(heads(track)[0]).toBe(first.id)
})

test('the member’s own presets are offered for every platform, and those of the studio only for the track’s', async () => {
  const { studio, comet, track, openDialog } = await startTrackTest()
  const { platform_id } = track.row
  addPreset(studio.world, comet.id, { name: 'Storm', value: '-storm', platform_id })
  addPreset(studio.world, comet.id, { name: 'Console', value: '-pad', platform_id: platform_id + 1 })
  const mine = { label: 'Mine', argument: '-mine', platformId: platform_id + 1, gameId: comet.id }
  await launchArgumentProxy.addNewLaunchArgument(mine)

  const page = await openDialog(SetLaunchArgumentDialog)
  await vi.waitFor(() => find('[role=radio]:not(:disabled)', 'Use predefined launch arguments').click())
  await page.sees('-mine')
  await page.seesNot('-pad')
  findAll('[role=radio]').at(-2)!.click()
  await page.press('Save')
  await page.sees('to "-storm"')
  await page.press('Yes')
  await page.sees('Launch arguments updated in "Desktop"')
  expect(track.row.launch_argument).toBe('-storm')
})

test('a head is copied to a track of the same platform', async () => {
  const { build, nightly, track, openDialog } = await startTrackTest()
  const laptop = nightly.track('Laptop', build('Old'))
  nightly.track('Console', build('Pad', 'ps5'))
  const page = await openDialog(CopyHeadToOtherDialog)
  await openList(page, '*Channel name')
  await vi.waitFor(() => findAll('[role=option]')[0]!.click())
  await openList(page, '*Track name')
  await vi.waitFor(() => expect(findAll('[role=option]').map((row) => row.textContent)).toEqual(['Laptop']))
  await choose('Laptop')
  await page.press('Copy')
  await page.sees('"Desktop" track copied to "Laptop" at "Nightly" channel')
  expect(heads(laptop)[0]).toBe(heads(track)[0])
})

async function chooseIn(page: Page, list: string, option: string) {
  await openList(page, list)
  await page.choose(option)
}

test('a track that a colleague has just changed is not replaced, copied or moved', async () => {
  const { studio, comet, build, nightly, track, openDialog, onClose } = await startTrackTest()
  const laptop = nightly.track('Laptop', build('Old'))
  comet.channel('Weekly').subscribe(studio.world.members[0]!)
  const replacing = await openDialog(UpdateHeadTrackDialog)
  await chooseIn(replacing, '*Build', 'First')
  const mended = build('Mended')
  track.add(mended)
  await replacing.press('Update')
  await replacing.sees('A colleague has changed this meanwhile')
  expect(heads(track)[0]).toBe(mended.id)

  const copying = await openDialog(CopyHeadToOtherDialog)
  await chooseIn(copying, '*Channel name', 'Nightly')
  await chooseIn(copying, '*Track name', 'Laptop')
  track.add(build('Last'))
  await copying.press('Copy')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(2))
  expect(heads(laptop)).toHaveLength(1)

  const covering = await openDialog(CopyHeadToOtherDialog)
  await chooseIn(covering, '*Channel name', 'Nightly')
  await chooseIn(covering, '*Track name', 'Laptop')
  laptop.add(mended)
  await covering.press('Copy')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(3))
  expect(heads(laptop)[0]).toBe(mended.id)

  const moving = await openDialog(MoveToChannelDialog)
  await chooseIn(moving, '*Channel name', 'Weekly')
  const { id } = comet.channel('Press')
  track.row.channel_id = id
  await moving.press('Move')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(4))
  expect(track.row.channel_id).toBe(id)
})

test('a track is not moved to a channel that a colleague has just archived', async () => {
  const { studio, comet, track, openDialog, onClose } = await startTrackTest()
  const weekly = comet.channel('Weekly').subscribe(studio.world.members[0]!)
  const before = track.row.channel_id
  const page = await openDialog(MoveToChannelDialog)
  await chooseIn(page, '*Channel name', 'Weekly')
  weekly.row.archived = true
  await page.press('Move')
  await page.sees('A colleague has changed this meanwhile')
  expect(onClose).toHaveBeenCalledOnce()
  expect(track.row.channel_id).toBe(before)
})

test('a status that a colleague has just added is kept beside the new one', async () => {
  const { head, openDialog } = await startTrackTest()
  const page = await openDialog(CardStatusesDialog)
  await page.sees('not stable')
  const doNotUse = { id: 'doNotUse', name: 'Do not use', cli_option: 'doNotUse', colour: '#7F1D1D' }
  head.build_statuses = [{ ...doNotUse, is_default: true }]
  await vi.waitFor(() => findAll('[role=checkbox]').at(-1)!.click())
  await page.press('Save')
  await vi.waitFor(() =>
    expect(head.build_statuses.map(({ cli_option }) => cli_option)).toEqual(['doNotUse', 'stable']),
  )
})

test.each([
  [['tbd'], 'a', ['a']],
  [['a'], 'a', ['tbd']],
  [[], 'a', ['a']],
  [['a', 'b', 'c', 'd', 'e'], 'f', ['a', 'b', 'c', 'd', 'e']],
  [['a', 'b', 'c', 'd', 'e'], 'b', ['a', 'c', 'd', 'e']],
])('with the statuses %j, a click on %s gives %j', (before, pressed, after) =>
  expect(toggleBuildStatus(before, pressed)).toEqual(after),
)

test('the order of statuses does not matter', () => {
  expect(areSameStatuses(['a', 'b'], ['b', 'a'])).toBe(true)
  expect(areSameStatuses(['a'], ['b'])).toBe(false)
})

test.each([
  [{ channelId: 'c', trackId: 't' }, 'channels/c/tracks/t?namespace=n+1&play=true'],
  [{ versionId: 'v', buildId: 'b' }, 'versions/v/builds/b?namespace=n+1&play=true&redirectTo=build'],
])('the link to %j is encoded completely inside a web address', (of, path) => {
  const addresses = { baseUrl: 'https://studio.test/', scheme: 'kelvo-hub://' }
  const link = new URL(makeShareLink({ namespace: 'n 1', gameId: 'g', of }, addresses))
  expect([link.origin + link.pathname, ...link.searchParams]).toEqual([
    'https://studio.test/join-shared-channel',
    ['url', `kelvo-hub://redirect-page/games/g/${path}`],
  ])
})
