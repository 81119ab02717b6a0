/*
 * Lets the member find an existing ticket by typing, for linking it directly or from a new ticket.
 * The typed text settles into a query, the finder answers it, and the select shows the results.
 */
import type { JiraTicket } from '../../../shared/api/tickets/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import type { FetchState } from '../../foundation/backend/backend.ts'
import { t } from '../../texts/texts.ts'
import { RowSelect } from './row-select.tsx'
import type { TrackedGame } from './use-board.ts'
import { useTypedSearch } from './use-typed-search.ts'

/**
 * The caller supplies this request, so the same field works with whichever search the caller has.
 */
export type TicketFinder = FetchState<TrackedGame & { query: string }, JiraTicket[]>

interface TicketSearchProps {
  game: TrackedGame
  finder: TicketFinder
  chosen: JiraTicket | null
  onChoose(ticket: JiraTicket | null): void
  label?: string
  isClearable?: boolean
  /** The message if no ticket was found. */
  noTicket: string
}

/** Searches for tickets by words in their summary. */
export function TicketSearchField({
  game,
  finder,
  chosen,
  onChoose,
  noTicket,
  ...select
}: TicketSearchProps) {
  const { query, field, isSettling } = useTypedSearch()
  // With a text such as "ab" the query is null, and the rows below are emptied too, so results of
  // an earlier search don't linger.
  const { data, isFetching } = useAnswer(finder, query === null ? null : { ...game, query })
  return (
    <RowSelect
      {...select}
      {...field}
      onInputChange={(text) => {
        // This handler replaces the one from the spread field props, so it has to pass the text
        // on, or the search would not see it. An empty text leaves the chosen ticket alone.
        field.onInputChange(text)
        // Typing clears the selected ticket.
        if (text !== '') onChoose(null)
      }}
      placeholder={t('jiraTicketModal.input.placeholder.jiraTicket')}
      isLoading={isFetching || isSettling}
      noOptionsMessage={() => noTicket}
      rows={query === null ? [] : (data ?? [])}
      describe={({ id, key, summary }) => ({ value: id, label: `${key} ${summary}` })}
      chosen={chosen}
      onChoose={onChoose}
    />
  )
}
