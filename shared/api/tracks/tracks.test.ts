import { expect } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('tracks', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const [old, build] = [comet.build(), comet.build()]
  const nightly = comet.channel('Nightly')
  const weekly = comet.channel('Weekly')
  const track = nightly.track('Desktop', old)
  const TRACKS = `/channel/namespaces/${namespace}/games/${comet.id}/tracks`
  const TRACK = `${TRACKS}/${track.id}`
  const game = { namespace, gameId: comet.id }
  const one = { ...game, trackId: track.id }
  const newTrack = { name: 'Console', platform_id: 11, channel_id: nightly.id }
  const misplaced = { ...newTrack, game_id: 'other' }
  const changes = { name: 'Desktop', pre_script: 'echo', post_script: '' }
  const move = { from_channel: nightly.id, to_channel: weekly.id, track_id: track.id }
  const history = { data: [{ build_id: old.id }], total_data: 1 }
  const nextPage = { pathUrl: `${TRACK}/builds?limit=1&offset=1`, offset: 5 }
  const secondPage = { asks: `GET ${TRACK}/builds?limit=1&offset=1`, reply: { data: [], total_data: 1 } }
  return {
    fetchTrackList: [
      {
        with: { ...game, channelId: nightly.id, offset: 0, limit: 20 },
        asks: `GET ${TRACKS}?channelId=${nightly.id}&offset=0&limit=20`,
        reply: { data: [{ id: track.id, builds: [{ build_id: old.id }] }] },
      },
      {
        with: { ...game, pathUrl: `${TRACKS}?offset=1`, channelId: weekly.id },
        asks: `GET ${TRACKS}?offset=1`,
        reply: { data: [], total_data: 1 },
      },
    ],
    fetchTrackBuilds: [
      { with: { ...one, pathUrl: '' }, asks: `GET ${TRACK}/builds?`, reply: history },
      { with: { ...one, ...nextPage }, ...secondPage },
    ],
    fetchTrack: [
      { with: { ...one, pathUrl: '' }, asks: `GET ${TRACK}/builds`, reply: history },
      { with: { ...one, ...nextPage }, ...secondPage },
    ],
    fetchTrackById: {
      with: one,
      asks: `GET ${TRACK}`,
      reply: { channel_id: nightly.id },
      mayLack: ['is_default'],
    },
    createTrack: {
      with: { ...game, ...misplaced },
      asks: `POST ${TRACKS}`,
      body: { ...newTrack, game_id: comet.id },
      reply: { name: 'Console', game_id: comet.id },
      after: () => expect(world.tracks.at(-1)).toMatchObject(newTrack),
    },
    addTrackBuild: {
      with: { ...one, build_id: build.id },
      asks: `POST ${TRACK}/builds`,
      body: { build_id: build.id },
      reply: { build_id: build.id, track_id: track.id },
      after: () => expect(track.row.builds.map((entry) => entry.build_id)).toEqual([build.id, old.id]),
    },
    updateTrack: {
      with: { ...one, bodyParams: changes },
      asks: `PUT ${TRACK}`,
      body: changes,
      after: () => expect(track.row).toMatchObject(changes),
    },
    deleteTrack: {
      with: one,
      asks: `DELETE ${TRACK}`,
      after: () => expect(world.tracks).toEqual([]),
    },
    moveToChannel: {
      with: { ...one, bodyParams: move },
      asks: `POST ${TRACK}/move`,
      body: move,
      after: () => expect(track.row.channel_id).toBe(weekly.id),
    },
  }
})
