/** The requests to the maker's support: diagnostic sessions and tickets, both with uploaded files. */
import {
  DiagnosticCodec,
  FilesDiagnosticCodec,
  PassiveDiagnosticCodec,
} from '../../shared/api/diagnostics/records.ts'
import type { Diagnostic, PassiveDiagnostic } from '../../shared/api/diagnostics/records.ts'
import { TicketCodec } from '../../shared/api/support-tickets/records.ts'
import type { SupportTicket } from '../../shared/api/support-tickets/records.ts'
import { bodyOf, errorCodes, existing, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { perWorld } from '../world/world.ts'

/**
 * Handles support requests in two steps: a session or ticket is stored with a new id, and a later
 * commit marks it as complete. Between the two, the caller gets an upload address for each named
 * file. Both steps build the storage name from the owner's id and the file name, so the commit can
 * look up exactly what the upload address pointed to. Sessions and tickets are kept per world and
 * are changed in place.
 */
const sessions = '/diagnostic/namespaces/{namespace}/sessions'
const tickets = '/diagnostic/namespaces/{namespace}/tickets'

interface Files {
  id: string
  isCommitted: boolean
  /** The names of the files that were uploaded and committed. */
  files: string[]
}

export const supportOf = perWorld(() => ({
  sessions: [] as (Diagnostic & Files & { passive?: PassiveDiagnostic })[],
  tickets: [] as (Omit<SupportTicket, 'files'> & Files)[],
}))

export const diagnostics = defineService('diagnostics', {
  [`POST ${sessions}`]: (call) => {
    const diagnostic = bodyOf(call, DiagnosticCodec)
    // The fixed fields come after the spread, so they win over fields of the same name in the
    // request. The list of files stays empty until a commit fills it.
    const session = {
      ...diagnostic,
      id: call.world.newId('diagnostic session'),
      isCommitted: false,
      files: [],
    }
    supportOf(call.world).sessions.push(session)
    return session
  },
  [`POST ${sessions}/{sessionId}`]: (call) => {
    sessionOf(call).passive = bodyOf(call, PassiveDiagnosticCodec)
  },
  [`POST ${sessions}/{sessionId}/files`]: (call) => ({
    files: uploadSlots(call, sessionOf(call).id, bodyOf(call, FilesDiagnosticCodec).files),
  }),
  [`POST ${sessions}/{sessionId}/files/commits`]: (call) =>
    commit(
      call,
      sessionOf(call),
      bodyOf(call, FilesDiagnosticCodec).files.map(({ filename }) => filename),
    ),

  [`POST ${tickets}`]: (call) => {
    const { files, ...ticket } = bodyOf(call, TicketCodec)
    const id = call.world.newId('support ticket')
    const names = files.map(({ filename }) => filename)
    // Unlike a session, a ticket holds its file names from the start, because its commit request
    // names no files. Until then, isCommitted tells that the uploads are unconfirmed.
    supportOf(call.world).tickets.push({ ...ticket, id, isCommitted: false, files: names })
    return { id, files: uploadSlots(call, id, files) }
  },
  [`POST ${tickets}/{ticketId}/commits`]: (call) => {
    const known = supportOf(call.world).tickets
    // The position is needed twice: to find the ticket and to number its issue page. The first
    // ticket is at 0 and gets HELP-1. An unknown id gives -1, and known[-1] is undefined.
    const at = known.findIndex(({ id }) => id === call.path.ticketId)
    const ticket = existing(known[at], 'ticket')
    commit(call, ticket, ticket.files)
    return { created_jira_issue_page_url: `https://support.example/browse/HELP-${at + 1}` }
  },
})

const sessionOf = ({ world, path }: Call<'sessionId'>) =>
  existing(
    supportOf(world).sessions.find(({ id }) => id === path.sessionId),
    'diagnostic session',
  )

const storedName = (ownerId: string, filename: string) => `support/${ownerId}/${filename}`

const uploadSlots = ({ studio }: Call, ownerId: string, files: readonly { filename: string }[]) =>
  files.map(({ filename }) => ({
    filename,
    upload_url: studio.storage.uploadAddress(storedName(ownerId, filename)),
  }))

function commit({ studio }: Call, owner: Files, names: readonly string[]): void {
  // Looks for the first name without a stored file. An empty list has none, so it commits without
  // files.
  const missing = names.find((name) => !studio.storage.get(storedName(owner.id, name)))
  if (missing !== undefined) refuse(409, errorCodes.conflict, `the file ${missing} was not uploaded`)
  // The names replace the earlier list. Committing a.log and then b.log leaves only b.log.
  Object.assign(owner, { isCommitted: true, files: [...names] })
}
