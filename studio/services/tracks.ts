/** The tracks of a game's channels. Each has a series of builds for one platform. */
import { number, optional, record, text } from '../../shared/core/codec.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import { buildOf, channelOf, deletable, gameOf, trackOf } from './named-rows.ts'

const ofGame = '/channel/namespaces/{namespace}/games/{gameId}/tracks'
const one = `${ofGame}/{trackId}`

type TrackCall = Call<'namespace' | 'gameId' | 'trackId'>

/**
 * The name is required in each change, even if only a script or the launch argument is to be
 * different.
 */
const ChangesCodec = record({
  name: text,
  launch_argument: optional(text),
  pre_script: optional(text),
  post_script: optional(text),
})

export const tracks = defineService('tracks', {
  [`GET ${ofGame}`]: (call) => {
    // The game is looked up before the tracks are filtered, so its own row supplies the id to
    // compare.
    const { id } = gameOf(call)
    const { channelId } = call.query
    // A missing channel id and an empty one both mean no filter by channel.
    const rows = call.world.tracks.filter(
      (track) => track.game_id === id && (!channelId || track.channel_id === channelId),
    )
    return cutPage(call, rows)
  },
  [`POST ${ofGame}`]: onlyFor(contributors, createTrack),
  [`GET ${one}`]: trackOf,
  [`PUT ${one}`]: onlyFor(contributors, (call) => {
    // The track and the body are both read before the assignment starts, so a refused body leaves
    // the track unchanged. The time comes last and marks each accepted change, even one that
    // repeats the old values.
    Object.assign(trackOf(call), bodyOf(call, ChangesCodec), { updated_at: call.world.time() })
  }),
  [`DELETE ${one}`]: onlyFor(contributors, (call) => {
    // The check runs before the list is replaced. A track that may not be deleted stops the
    // request here with the list untouched.
    const { id } = deletable(trackOf(call))
    call.world.tracks = call.world.tracks.filter((track) => track.id !== id)
  }),
  [`GET ${one}/builds`]: (call) => cutPage(call, trackOf(call).builds),
  [`POST ${one}/builds`]: onlyFor(contributors, addBuild),
  [`POST ${one}/move`]: onlyFor(contributors, (call) => {
    // channelOf reads the channel id from the path, but here it comes in the body. A copy of the
    // call carries it over and keeps the namespace and the game of the request.
    const { to_channel: channelId } = bodyOf(call, record({ to_channel: text }))
    trackOf(call).channel_id = channelOf({ ...call, path: { ...call.path, channelId } }).id
  }),
})

function createTrack(call: Call<'namespace' | 'gameId'>) {
  const { world } = call
  const body = bodyOf(call, record({ name: text, platform_id: number, channel_id: text, game_id: text }))
  // The body must name a game, but the new track takes its game id from the channel that is found
  // here.
  const channel = channelOf({ ...call, path: { ...call.path, channelId: body.channel_id } })
  // Only the check matters, so the result is dropped. It must come before the push below, or a
  // track for an unknown platform would be stored.
  existing(
    world.platforms.find(({ id }) => id === body.platform_id),
    'platform',
  )
  const track = {
    id: world.newId(`track ${channel.name} ${body.name}`),
    name: body.name,
    game_id: channel.game_id,
    platform_id: body.platform_id,
    launch_argument: '',
    pre_script: '',
    post_script: '',
    created_at: world.time(),
    updated_at: world.time(),
    deleted_at: null,
  }
  // The stored row is a copy with three more fields. The answer is the smaller object, without the
  // channel id, the builds and the default mark.
  world.tracks.push({ ...track, channel_id: channel.id, builds: [], is_default: false })
  // The channel lists each platform that its new tracks bring in. The test keeps a second track
  // for the same platform from adding it twice.
  if (!channel.platforms.includes(track.platform_id)) channel.platforms.push(track.platform_id)
  return track
}

/**
 * The build id comes in the body and is put into a copy of the path, because buildOf looks there.
 * The track and the build must both be found before the series changes.
 */
function addBuild(call: TrackCall) {
  const { build_id: buildId } = bodyOf(call, record({ build_id: text }))
  const track = trackOf(call)
  const build = buildOf({ ...call, path: { ...call.path, buildId } })
  const entry = { build_id: build.id, track_id: track.id, time: call.world.time() }
  // New entries go to the front, so the first entry is the latest addition, and the route that
  // lists builds shows that one first.
  track.builds.unshift(entry)
  return entry
}
