/** Diagnostic sessions: information about a machine, with files, for the product's support team. */
import { anything, list, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

const diagnosticFields = {
  cli_version: text,
  hub_version: text,
  sdk_version: text,
  /** The product that sends the report. */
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

/** Data that is collected without the member's input. */
export const PassiveDiagnosticCodec = record(
  { browser_data: anything, hardware_data: anything, operating_system_data: anything },
  'PassiveDiagnostic',
)
export type PassiveDiagnostic = TypeOf<typeof PassiveDiagnosticCodec>

export const FileNameDiagnosticCodec = record({ filename: text }, 'FileNameDiagnostic')
export const FilesDiagnosticCodec = record({ files: list(FileNameDiagnosticCodec) }, 'FilesDiagnostic')
export type FilesDiagnostic = TypeOf<typeof FilesDiagnosticCodec>

/** The address to upload one file to. */
export const FileDiagnosticResponseCodec = confidential(
  record({ filename: text, upload_url: text }, 'FileDiagnosticResponse'),
)

export const FilesDiagnosticResponseCodec = record(
  { files: list(FileDiagnosticResponseCodec) },
  'FilesDiagnosticResponse',
)
