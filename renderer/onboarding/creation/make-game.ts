/** Makes a game with its channels and tracks, one after the other. */
import { createChannel, subscribeChannel } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { createGameSetup } from '../../../shared/api/game-setups/operations.ts'
import { createGame } from '../../../shared/api/games/operations.ts'
import type { NewGame } from '../../../shared/api/games/records.ts'
import { addOnboardingStates } from '../../../shared/api/tenant-manager/operations.ts'
import { createTrack } from '../../../shared/api/tracks/operations.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Left, Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { once, retried } from '../../foundation/backend/backend.ts'
import type { Caller, OfGame } from '../../foundation/backend/backend.ts'
import { describeFailure } from '../../foundation/overlay/overlay.ts'
import { isUnanswered } from '../../page-shell/data/calls/studio-reach.ts'
import { createTrackOnce } from '../../page-shell/data/calls/tracks.ts'
import { t } from '../../texts/texts.ts'
import { generateGameSetupInfo, nameOfGame } from '../plan/setup-form.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import type { BegunSetup } from './begun-setup.ts'
import type { ChannelToMake } from './channels-to-make.ts'

export interface GamePlan {
  namespace: string
  state: SetupGameFormState
}

export interface CreatedTrack {
  id: string
  name: string
  platform_id: number
}

export interface CreatedChannel {
  channel: ChannelDetail
  /** Only for a channel that stands for a platform. */
  platform?: string | undefined
  tracks: readonly CreatedTrack[]
}

export interface CreatedGame {
  newGame: NewGame
  channelTrackList: readonly CreatedChannel[]
}

export interface GameCreationFailure {
  /** The text that the member sees. */
  message: string
  /** The last request got no answer, so it may have taken effect. */
  isUnanswered: boolean
}

export interface CreationTools extends Caller {
  /** Notes what exists and what is requested next. Everything else in the game counts as a colleague's work. */
  note(change: (begun: BegunSetup) => Partial<BegunSetup>): Promise<unknown>
  /** Drops the note, so that the game stays even if the hub ends. False if that failed. */
  forget(): Promise<boolean>
  /** May fail: the member can ask for another key. */
  makeKey(game: NewGame): Promise<unknown>
}

type Made<T> = Result<GameCreationFailure, T>

const refuse = (message: string) => left({ message, isUnanswered: false })

export const unknownFailure = (): string =>
  t('gameSetup.createGameConfiguration.updateOnboardingState.unknown')

const trackFailure = (): string => t('gameSetup.createGameConfiguration.createTrack.error')

/** Prefers the backend's own message. */
const tellOf = (reply: Left<ExtendedFetchErrors>, otherwise: string) =>
  left({
    message: describeFailure(reply.left, otherwise) ?? otherwise,
    isUnanswered: isUnanswered(reply),
  })

const callerOf = ({ namespace }: GamePlan, { apiAsyncParam }: Caller) => ({ apiAsyncParam, namespace })

/** Must come first, since the record of the game contains the id of this set-up. */
async function saveAnswers(plan: GamePlan, tools: CreationTools): Promise<Made<string>> {
  const bodyParams = generateGameSetupInfo({ status: 'COMPLETED', inProgress: false, state: plan.state })
  const setup = await once(createGameSetup)({ ...callerOf(plan, tools), bodyParams })
  if (!isLeft(setup)) {
    const { id } = setup.right
    await tools.note(() => ({ setupId: id }))
    return right(id)
  }
  const isSignedOut = setup.left.load.sign === 'MissingSessionError'
  const message = isSignedOut ? t('gameSetup.createGameConfiguration.saveGameSetup.error') : unknownFailure()
  return left({ message, isUnanswered: isUnanswered(setup) })
}

async function makeRecord(plan: GamePlan, gameSetupId: string, tools: CreationTools): Promise<Made<NewGame>> {
  const game = await once(createGame)({ ...callerOf(plan, tools), name: nameOfGame(plan.state), gameSetupId })
  if (isLeft(game)) {
    return tellOf(game, t('gameSetup.createGameConfiguration.createGame.error'))
  }
  await tools.note(() => ({ gameId: game.right.id }))
  return game
}

/** The channel is new, so a track that is found after a lost answer is ours. */
async function makeTrack(place: OfGame, track: Omit<CreatedTrack, 'id'> & { channel_id: string }) {
  const asked = { ...place, ...track, game_id: place.gameId }
  const made = await once(createTrack)(asked)
  return isUnanswered(made) ? createTrackOnce({ ...asked, before: [] }) : made
}

async function makeChannel(
  place: OfGame,
  { channelName: name, platform, track: planned, platformIds }: ChannelToMake,
  { note }: CreationTools,
): Promise<Made<CreatedChannel>> {
  await note(() => ({ asked: { name } }))
  const wanted = {
    name,
    game_id: place.gameId,
    public: false,
    archived: false,
    type: 'distribution',
  } as const
  const channel = await once(createChannel)({ ...place, bodyParams: wanted })
  if (isLeft(channel)) {
    return tellOf(channel, t('gameSetup.createGameConfiguration.createChannel.error'))
  }
  const { id } = channel.right
  // A failure is ignored, since the member can still follow the channel later.
  await once(subscribeChannel)({ ...place, channelId: id })
  void note(({ channelIds }) => ({ channelIds: [...channelIds, id], asked: null }))
  const tracks: CreatedTrack[] = []
  for (const [at, { trackName }] of planned.entries()) {
    const track = { name: trackName, platform_id: platformIds[at]! }
    await note(() => ({ asked: { name: trackName, channelId: id } }))
    const made = await makeTrack(place, { ...track, channel_id: id })
    if (isLeft(made)) return tellOf(made, trackFailure())
    const trackId = made.right.id
    void note(({ trackIds }) => ({ trackIds: [...trackIds, trackId], asked: null }))
    tracks.push({ ...track, id: trackId })
  }
  return right({ channel: channel.right, platform, tracks })
}

/** Records that the set-up is finished. */
async function finish(plan: GamePlan, tools: CreationTools): Promise<Made<unknown>> {
  if (!(await tools.forget())) return refuse(unknownFailure())
  const finished = await retried(addOnboardingStates)({
    ...callerOf(plan, tools),
    application: 'hub',
    stateName: 'SETUP_GAME_FINISHED',
    isSkipped: false,
  })
  if (!isLeft(finished)) return finished
  return tellOf(finished, t('gameSetup.createGameConfiguration.updateOnboardingState.error'))
}

/** Stops at the first failure. The notes list what was made until then. */
export async function makeGame(
  plan: GamePlan,
  channels: readonly ChannelToMake[],
  tools: CreationTools,
): Promise<Made<CreatedGame>> {
  const setup = await saveAnswers(plan, tools)
  if (isLeft(setup)) return setup
  const game = await makeRecord(plan, setup.right, tools)
  if (isLeft(game)) return game
  const place = { ...callerOf(plan, tools), gameId: game.right.id }
  const channelTrackList: CreatedChannel[] = []
  for (const channel of channels) {
    const made = await makeChannel(place, channel, tools)
    if (isLeft(made)) return made
    channelTrackList.push(made.right)
  }
  await tools.makeKey(game.right)
  const end = await finish(plan, tools)
  return isLeft(end) ? end : right({ newGame: game.right, channelTrackList })
}
