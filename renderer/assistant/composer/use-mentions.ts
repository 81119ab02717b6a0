import { useDebounceState } from '../../foundation/hooks/hooks.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { useMentionSearch } from '../../page-shell/data/assistant.ts'
import type { TypedMention } from './editor-text.ts'

const TYPING_PAUSE_MS = 800

/** Searches for the mention that the member is typing, once they pause. */
export function useMentions(game: GameKey) {
  const [settled, setTyped, typed] = useDebounceState<TypedMention | null>(null, TYPING_PAUSE_MS)
  const { data, isFetching } = useAnswer(useMentionSearch(), settled && { ...game, ...settled })
  const isLoading = settled !== typed || isFetching
  return { typed, setTyped, found: isLoading ? [] : data, isLoading }
}
