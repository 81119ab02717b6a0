import type { ReactNode } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import type { FetchState } from '../../foundation/backend/backend.ts'
import {
  EmptyState,
  FailedState,
  getCommonFetchErrorMessage,
  LoadingState,
} from '../../widgets/screen/screen.ts'

/** The content of a tab. Each tab has its own state, so a slow or failed one doesn't affect the others. */
export type TabState =
  | { phase: 'reading' }
  | { phase: 'failed'; label: string; error: ExtendedFetchErrors; onRefresh(): void }
  /** There is no data, and retrying is pointless. */
  | { phase: 'lacking'; reason: ReactNode }
  | { phase: 'ready'; content: ReactNode }

export interface Source<T> {
  data: T | null
  error: ExtendedFetchErrors | null
  read(): void
}

/** Loads data for the open crash. Pass null as `question` if the data can't exist. */
export function useSource<Params extends object, T>(
  hook: FetchState<Params, T>,
  question: Params | null,
): Source<T> {
  const { data, error, fetchData } = useAnswer(hook, question)
  return { data, error: error?.error ?? null, read: () => void (question && fetchData(question)) }
}

const isMissing = (error: ExtendedFetchErrors) =>
  ExtendedFetchErrorsHelper.matchHTTPError(error, StatusCodes.NOT_FOUND)

/** `label` is the name of the data, such as "Crash Log". */
export function describeTabSource<T>(
  { data, error, read }: Source<T>,
  label: string,
  show: (data: T) => TabState,
): TabState {
  if (error && isMissing(error)) return { phase: 'lacking', reason: getCommonFetchErrorMessage(error, label) }
  if (error) return { phase: 'failed', label, error, onRefresh: read }
  return data === null ? { phase: 'reading' } : show(data)
}

export function TabStateView({ state }: { state: TabState }): ReactNode {
  switch (state.phase) {
    case 'reading':
      return <LoadingState />
    case 'failed':
      return <FailedState error={state.error} label={state.label} onRefresh={state.onRefresh} />
    case 'lacking':
      return <EmptyState title={state.reason} />
    case 'ready':
      return state.content
  }
}

/** The tooltip of the tab: why it has no data. */
export const explainTab = (state: TabState): ReactNode => {
  if (state.phase === 'lacking') return state.reason
  return state.phase === 'failed' ? getCommonFetchErrorMessage(state.error, state.label) : undefined
}
