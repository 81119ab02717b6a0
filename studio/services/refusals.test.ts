/*
 * Checks what the studio refuses around games, channels, builds, devices and tracks, and who may
 * see a private channel. The refusals are rows of a table with a title, a status, an error code
 * and a request, all run by one test body that starts a fresh studio and builds the same scene.
 * Rows about duplicates depend on names that this scene already uses, or send their request twice.
 * The last test stands apart: it changes the viewers of one channel step by step and asks after
 * each step who sees it.
 */
import { expect, test } from 'vitest'

import * as buildChannels from '../../shared/api/build-channels/operations.ts'
import * as builds from '../../shared/api/builds/operations.ts'
import * as playtests from '../../shared/api/channel-playtests/operations.ts'
import * as channels from '../../shared/api/channels/operations.ts'
import * as config from '../../shared/api/config/operations.ts'
import * as devices from '../../shared/api/devices/operations.ts'
import * as games from '../../shared/api/games/operations.ts'
import * as tracks from '../../shared/api/tracks/operations.ts'
import * as versions from '../../shared/api/versions/operations.ts'
import type { Fetched } from '../../shared/request/guards.ts'
import { extractServiceErrorCode } from '../../shared/request/backend-error.ts'
import { startStudio } from '../studio.ts'
import type { Studio } from '../studio.ts'

/**
 * The three accounts stand for the three levels that the rows compare: admin, ordinary member and
 * guest.
 */
interface Scene {
  admin: ReturnType<Studio['apiParam']>
  member: ReturnType<Studio['apiParam']>
  guest: ReturnType<Studio['apiParam']>
  game: { namespace: string; gameId: string }
  /**
   * Belongs to the private channel, which the ordinary member may not open.
   */
  channelId: string
  /**
   * A second game, marked as default, used by the row that tries to remove it.
   */
  demoId: string
  platformId: number
}

/**
 * Has the name of the channel that the scene creates, so creating it must conflict. The row adds
 * the type and the game's id.
 */
const newChannel = { name: 'Secret', description: '', public: true, archived: false, external_share: false }

/**
 * Lacks the channel, which is only known once the scene exists. The start falls on a Friday and so
 * agrees with the weekly rule for FR. The durations are in seconds: 3600 is one hour and 7200 are
 * two.
 */
const recurring = {
  name: 'Every Friday',
  description: '',
  public: true,
  dtstart: 'DTSTART:20270108T150000Z',
  rrule: 'RRULE:FREQ=WEEKLY;BYDAY=FR',
  build_snapshot_delta_seconds: 3600,
  playtest_duration_seconds: 7200,
}

/**
 * The status alone would not tell the reasons apart. An unknown game and an unknown build both
 * give 404, but with 20029 for the game and 1000103406 for the build.
 */
const refusals: [string, number, number, (scene: Scene) => Promise<Fetched<unknown>>][] = [
  [
    'a second game with the same name',
    409,
    20030,
    ({ admin, game }) => games.createGame({ apiParam: admin, ...game, name: 'Comet' }),
  ],
  [
    'a second version with the same name',
    409,
    20030,
    ({ member, game }) =>
      versions.createGameVersion({ apiParam: member, ...game, gameVersionData: { version_string: '1.0' } }),
  ],
  [
    'a second channel with the same name',
    409,
    20030,
    ({ member, game }) =>
      channels.createChannel({
        apiParam: member,
        ...game,
        bodyParams: { ...newChannel, type: 'distribution', game_id: game.gameId },
      }),
  ],
  [
    'a second devkit with the same address',
    409,
    20030,
    async ({ member, game: { namespace }, platformId }) => {
      // Both requests use this same body, so the second one repeats the address.
      const bodyParams = { name: 'Left', description: '', ip_address: '192.0.2.40', platform_id: platformId }
      // Its result is not looked at. If it failed, the next request would succeed or fail
      // differently, and the row's expectation would show it.
      await devices.createDevice({ apiParam: member, namespace, bodyParams })
      return devices.createDevice({ apiParam: member, namespace, bodyParams })
    },
  ],
  [
    'members without access to a private channel',
    403,
    20013,
    ({ member, ...of }) =>
      channels.fetchChannelById({ apiParam: member, ...of.game, channelId: of.channelId }),
  ],
  [
    'a new game by a member who is no admin',
    403,
    20013,
    ({ member, game }) => games.createGame({ apiParam: member, ...game, name: 'Other' }),
  ],
  [
    'members on administrators’ paths',
    403,
    20013,
    ({ member, game }) =>
      buildChannels.fetchChannelListAsAdmin({ apiParam: member, ...game, offset: 0, limit: 20 }),
  ],
  [
    'members who request API keys',
    403,
    20013,
    ({ member, game }) => config.fetchApiKeyList({ apiParam: member, namespace: game.namespace }),
  ],
  [
    'changes by guests',
    403,
    20013,
    ({ guest, game }) => tracks.deleteTrack({ apiParam: guest, ...game, trackId: 'any' }),
  ],
  [
    'a request for a build of another game',
    404,
    20029,
    ({ member, game }) => builds.fetchBuildById({ apiParam: member, ...game, gameId: 'other', buildId: 'b' }),
  ],
  [
    'a request for a deleted build',
    404,
    1000103406,
    ({ member, game }) => builds.fetchBuildById({ apiParam: member, ...game, buildId: 'deleted' }),
  ],
  [
    'the removal of the demo game',
    403,
    20013,
    ({ admin, game, demoId }) => games.deleteGame({ apiParam: admin, ...game, gameId: demoId }),
  ],
  [
    'a second subscription to a channel',
    409,
    1190401402,
    async ({ admin, game, channelId }) => {
      // The first subscription only prepares the conflict; the result of the second is what the
      // test checks.
      await channels.subscribeChannel({ apiParam: admin, ...game, channelId })
      return channels.subscribeChannel({ apiParam: admin, ...game, channelId })
    },
  ],
  [
    'the removal of a channel that a recurring playtest uses',
    409,
    1190109407,
    async ({ admin, game, channelId }) => {
      const bodyParams = { ...recurring, channel_id: channelId }
      // The removal is refused because this playtest uses the channel, so it has to exist first.
      // The row acts as admin because the channel is private.
      await playtests.createScheduledPlaytest({ apiParam: admin, ...game, bodyParams })
      return channels.deleteChannel({ apiParam: admin, ...game, channelId })
    },
  ],
]

// A row's title completes the test's name, and its request receives the scene as the only
// argument.
test.each(refusals)('the studio rejects %s', async (_, status, errorCode, ask) => {
  const studio = await startStudio()
  const { world } = studio
  const admin = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  // Exists for the row that creates version 1.0 again.
  comet.version('1.0')
  // Serves several rows: its name is taken for the duplicate, it is closed to the ordinary member,
  // and the admin subscribes to it.
  const secret = comet.channel('Secret', { public: false })
  const scene: Scene = {
    admin: studio.apiParam(admin),
    member: studio.apiParam(world.member('Luis Ferreira', 'user')),
    guest: studio.apiParam(world.member('Petra Novak', 'guest')),
    game: { namespace: world.namespace, gameId: comet.id },
    channelId: secret.id,
    demoId: world.game('Quarkfall', { isDefault: true }).id,
    platformId: world.platforms[0]!.id,
  }
  const result = await ask(scene)
  // Comes before the expectations so that a failing row does not leave its studio running.
  await studio.stop()
  // Demands a failed request with the row's status, so a request that succeeds by mistake is
  // caught here.
  expect(result).toMatchObject({ left: { load: { data: { code: status } } } })
  // Tells apart refusals that share a status. The tag check is there for the type, since only a
  // left result carries an error.
  expect(result._tag === 'Left' && extractServiceErrorCode(result.left)).toBe(errorCode)
})

test('only viewers and members of its groups can see a private channel', async () => {
  const studio = await startStudio()
  const { world } = studio
  world.member('Ada Brandt', 'admin')
  const luis = world.member('Luis Ferreira', 'user')
  const mina = world.member('Mina Okafor', 'qa')
  // Mina is the only one in the group and Luis is not, so each of them tests a different way to
  // get access.
  const testers = world.group('Testers', [mina])
  const comet = world.game('Comet')
  const { id: channelId } = comet.channel('Secret', { public: false })
  const game = { namespace: world.namespace, gameId: comet.id }
  // Answers true only if the request succeeds and lists exactly one channel. A failed request
  // therefore counts as not seeing it, and so would a list with further channels.
  const seenBy = async (member: typeof luis) => {
    const list = await channels.fetchChannelList({ apiParam: studio.apiParam(member), ...game })
    return list._tag === 'Right' && list.right.data.length === 1
  }
  // The starting point matters: without it, the later check would also pass for a channel that
  // everybody can see.
  expect([await seenBy(luis), await seenBy(mina)]).toEqual([false, false])
  const apiParam = studio.apiParam()
  const one = { apiParam, ...game, channelId }
  // Luis gets access by himself, while Mina gets it in the next step through her group and is
  // never named as a viewer.
  await channels.createChannelViewer({ ...one, bodyParams: { users: [luis.userId] } })
  await channels.createChannelGroupViewer({ ...one, bodyParams: { groups: [testers.id] } })
  expect([await seenBy(luis), await seenBy(mina)]).toEqual([true, true])
  // Removes the entry for Luis alone; the group keeps its access.
  await channels.deleteChannelViewer({ ...one, userId: luis.userId })
  // Asks the studio again instead of reusing the earlier list, so it proves that access ends with
  // the entry.
  expect(await seenBy(luis)).toBe(false)
  await studio.stop()
})
