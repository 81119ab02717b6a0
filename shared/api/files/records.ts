import { record, text } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

/** A stored file of a game: its path in the service and its download address. */
export const FileCodec = confidential(record({ filepath: text, url: text }, 'File'))

export const FileByAddonTypeCodec = confidential(record({ download_url: text }, 'FileByAddonType'))
