import { operation } from '../operation/operation.ts'
import { FileByAddonTypeCodec, FileCodec } from './records.ts'

const FILES = 'files/namespaces/{namespace}'

export const fetchFileByGame = operation(`GET ${FILES}/games/{gameId}/files/{filePath}`, FileCodec)

export const fetchFileByAddonType = operation(
  `GET ${FILES}/addon/{addonType}/files/{filePath}`,
  FileByAddonTypeCodec,
)
