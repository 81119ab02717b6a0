/** Feedback, tickets and diagnostics for the maker of the hub, and the playtests of the older service. */
import {
  postCommitDiagnostic,
  postFilesDiagnostic,
  postNewDiagnostic,
  postPassiveDiagnostic,
} from '../../../../shared/api/diagnostics/operations.ts'
import { postFeedback } from '../../../../shared/api/hub-feedback/operations.ts'
import { deletePlaytest, startPlaytest, stopPlaytest } from '../../../../shared/api/playtests/operations.ts'
import { postCommitTicket, postNewTicket } from '../../../../shared/api/support-tickets/operations.ts'
import { once } from '../../../foundation/backend/backend.ts'

export const postFeedbackWithRetry = once(postFeedback)
export const postNewTicketWithRetry = once(postNewTicket)
export const postCommitTicketWithRetry = once(postCommitTicket)

export const postNewDiagnosticWithRetry = once(postNewDiagnostic)
export const postPassiveDiagnosticWithRetry = once(postPassiveDiagnostic)
export const postFilesDiagnosticWithRetry = once(postFilesDiagnostic)
export const postCommitDiagnosticWithRetry = once(postCommitDiagnostic)

export const postPlaytestStartPlaytestWithRetry = once(startPlaytest)
export const postPlaytestStopPlaytestWithRetry = once(stopPlaytest)
export const deletePlaytestDeletePlaytestWithRetry = once(deletePlaytest)
