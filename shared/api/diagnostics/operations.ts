/**
 * To attach files to a diagnostic session: send their names, upload each one to the address returned, then commit the
 * same names.
 */
import { anything } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import { DiagnosticCreateResponseCodec, FilesDiagnosticResponseCodec } from './records.ts'
import type { Diagnostic, FilesDiagnostic, PassiveDiagnostic } from './records.ts'

const SESSIONS = 'diagnostic/namespaces/{namespace}/sessions'

export const postNewDiagnostic = operation(`POST ${SESSIONS}`, DiagnosticCreateResponseCodec, {
  body: ({ diagnostic }: { diagnostic: Diagnostic }) => diagnostic,
  signal: 'none',
})

export const postPassiveDiagnostic = operation(`POST ${SESSIONS}/{dsid}`, anything, {
  body: ({ passiveDiagnostic }: { passiveDiagnostic: PassiveDiagnostic }) => passiveDiagnostic,
  signal: 'none',
})

export const postFilesDiagnostic = operation(`POST ${SESSIONS}/{dsid}/files`, FilesDiagnosticResponseCodec, {
  body: ({ files }: { files: FilesDiagnostic }) => files,
  signal: 'none',
})

export const postCommitDiagnostic = operation(`POST ${SESSIONS}/{dsid}/files/commits`, anything, {
  body: ({ files }: { files: FilesDiagnostic }) => files,
  signal: 'none',
})
