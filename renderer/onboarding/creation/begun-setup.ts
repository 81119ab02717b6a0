import { NewGameSetupCodec } from '../../../shared/api/game-setups/records.ts'
import { list, nullable, optional, optionalOrNull, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'

/** A game that is being made: all that it takes to take it back, also by the next start of the hub. */
export const BegunSetupCodec = record({
  namespace: text,
  /** As they are saved again for whoever goes on with them. */
  answers: NewGameSetupCodec,
  // Null until the studio has answered
  setupId: nullable(text),
  gameId: nullable(text),
  channelIds: list(text),
  trackIds: list(text),
  /** The channel, or the track of a channel, that the studio was asked for last. It may be there without its answer. */
  asked: optionalOrNull(record({ name: text, channelId: optional(text) })),
})
export type BegunSetup = TypeOf<typeof BegunSetupCodec>
