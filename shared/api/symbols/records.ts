import { list, record, text } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

/** Where a build's debug symbols can be downloaded. */
export const SymbolDownloadUrlCodec = confidential(record({ URLs: list(text) }, 'SymbolDownloadUrl'))
