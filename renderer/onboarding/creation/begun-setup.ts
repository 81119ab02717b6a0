import { NewGameSetupCodec } from '../../../shared/api/game-setups/records.ts'
import { list, nullable, optional, optionalOrNull, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'

/** Stored while a game is being created, so that even the next start of the hub can delete a half-made game. */
export const BegunSetupCodec = record({
  namespace: text,
  /** Saved in the studio again if the game cannot be created, so that the wizard can continue with these answers. */
  answers: NewGameSetupCodec,
  // Both are null until the studio has answered.
  setupId: nullable(text),
  gameId: nullable(text),
  channelIds: list(text),
  trackIds: list(text),
  /** The channel or track that was requested last. It may exist although its answer got lost. */
  asked: optionalOrNull(record({ name: text, channelId: optional(text) })),
})
export type BegunSetup = TypeOf<typeof BegunSetupCodec>
