/** Everything that the page asks of the upload manager, and what it hears of running uploads. */
import { endpoint, publication } from '../bridge/channels.ts'
import type { Endpoint } from '../bridge/channels.ts'
import { boolean, nothing, nullable, record, text, trusted } from '../core/codec.ts'
import type { Codec } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import { CommonUploadMessage, MessageWithIDCodec, UploadRequestCodec } from './upload-records.ts'
import type {
  CommonUploadError,
  CommonUploadResult,
  PlatformHints,
  PlatformHintsError,
} from './upload-records.ts'

const PREFIX = '/module/uploadManager'

const operation = <Argument, Reply>(
  name: string,
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Endpoint<Argument, Reply> => endpoint(`${PREFIX}/bridge/${name}`, argument, reply)

const uploadId = text
const queryId = text

export const CommonUploadManagerChannels = {
  /** What the tool writes to its standard output and error. */
  out: publication(`${PREFIX}/events/out`, MessageWithIDCodec),
  err: publication(`${PREFIX}/events/err`, MessageWithIDCodec),

  /** Answers with the upload's id as soon as the tool has started. */
  upload: operation('upload', UploadRequestCodec, trusted<Result<CommonUploadError, string>>()),
  /** Answers when the upload has ended, and null at once when there is none with this id. */
  awaitOn: operation('awaitOn', uploadId, trusted<Result<CommonUploadResult, CommonUploadResult> | null>()),
  getProgress: operation('getProgress', uploadId, nullable(CommonUploadMessage.ProgressCodec)),
  cancelUpload: operation('cancelUpload', uploadId, nothing),

  /** Looks for programs in a folder, to tell for which platforms the build in it is. */
  initiateQueryPlatformHint: operation(
    'buildInfoUploadUtils/initiateQueryPlatformHint',
    record({ dirPath: text }),
    queryId,
  ),
  /** Null for a query that was cancelled, or whose answer has been taken. */
  grabQueryPlatformHint: operation(
    'buildInfoUploadUtils/grabQueryPlatformHint',
    queryId,
    trusted<Result<PlatformHintsError, PlatformHints> | null>(),
  ),
  cancelQueryPlatformHint: operation('buildInfoUploadUtils/cancelQueryPlatformHint', queryId, nothing),
  isEntryPointExist: operation(
    'buildInfoUploadUtils/isEntryPointExist',
    record({ gameArchivePath: text, entryPoint: text }),
    boolean,
  ),
}
