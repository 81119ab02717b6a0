/** Launch arguments that the member has saved on this machine for a game. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { dictionary, list, number, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'

/**
 * Shared by the saved pair and the request to add one, so a field added here changes both formats.
 */
const pairFields = {
  argument: text,
  /** Unique within a game. Upper and lower case count as different. */
  label: text,
  platformId: number,
}

export const LaunchArgumentLabelPairCodec = record(pairFields, 'LaunchArgumentLabelPair')
export type LaunchArgumentLabelPair = TypeOf<typeof LaunchArgumentLabelPairCodec>

export const LaunchArgumentArrayStorageCodec = list(LaunchArgumentLabelPairCodec)

/**
 * Holds one list of pairs per key, so labels only have to differ within a list.
 */
export const GameToLaunchArgumentArrayCodec = record(
  { map: dictionary(LaunchArgumentArrayStorageCodec) },
  'GameToLaunchArgumentArray',
)

/**
 * The game's ID lies next to the pair's fields here, while a saved pair doesn't contain it.
 */
export const NewLaunchArgumentCodec = record({ gameId: text, ...pairFields }, 'NewLaunchArgument')
export type NewLaunchArgument = TypeOf<typeof NewLaunchArgumentCodec>

/**
 * A failed addition returns null on the left and thus gives no reason. Removing needs only the
 * game and the label, because the label is unique within the game. Reading and removing both
 * answer with a list of pairs.
 */
export const LaunchArgumentsManagerChannels = channelTable('/module/launchArgumentsManager', {
  addNewLaunchArgument: endpoint(NewLaunchArgumentCodec, trusted<Result<null, LaunchArgumentLabelPair[]>>()),
  getLaunchArgumentListByGameId: endpoint(text, LaunchArgumentArrayStorageCodec),
  removeLaunchArgument: endpoint(record({ gameId: text, label: text }), LaunchArgumentArrayStorageCodec),
})
