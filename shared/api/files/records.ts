import { record, text } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

/** A game's stored file: its path in the service, and where it can be read. */
export const FileCodec = confidential(record({ filepath: text, url: text }, 'File'))

export const FileByAddonTypeCodec = confidential(record({ download_url: text }, 'FileByAddonType'))
