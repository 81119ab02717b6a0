import { list, record, text } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

/** The download addresses of a build's debug symbols. */
export const SymbolDownloadUrlCodec = confidential(record({ URLs: list(text) }, 'SymbolDownloadUrl'))
