/** Diagnostic sessions: what the maker's support needs to know of a machine, with files. */
import { anything, list, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

const diagnosticFields = {
  cli_version: text,
  hub_version: text,
  sdk_version: text,
  /** The product that sends it. */
  source_name: text,
  user_id: text,
  web_version: text,
  email: text,
  /** What the member wrote. */
  description: text,
}

export const DiagnosticCodec = record(diagnosticFields, 'Diagnostic')
export type Diagnostic = TypeOf<typeof DiagnosticCodec>

export const DiagnosticCreateResponseCodec = record(
  { ...diagnosticFields, id: text },
  'DiagnosticCreateResponse',
)

/** What is gathered without asking the member. */
export const PassiveDiagnosticCodec = record(
  { browser_data: anything, hardware_data: anything, operating_system_data: anything },
  'PassiveDiagnostic',
)
export type PassiveDiagnostic = TypeOf<typeof PassiveDiagnosticCodec>

export const FileNameDiagnosticCodec = record({ filename: text }, 'FileNameDiagnostic')
export const FilesDiagnosticCodec = record({ files: list(FileNameDiagnosticCodec) }, 'FilesDiagnostic')
export type FilesDiagnostic = TypeOf<typeof FilesDiagnosticCodec>

/** Where a file's bytes are put. */
export const FileDiagnosticResponseCodec = confidential(
  record({ filename: text, upload_url: text }, 'FileDiagnosticResponse'),
)

export const FilesDiagnosticResponseCodec = record(
  { files: list(FileDiagnosticResponseCodec) },
  'FilesDiagnosticResponse',
)
