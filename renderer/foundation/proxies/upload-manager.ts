import { CommonUploadManagerChannels } from '../../../shared/installers/upload-channels.ts'
import { makeBridgeOperations, makeBridgeSubscribers } from '../bridge/operations.ts'

const {
  initiateQueryPlatformHint,
  grabQueryPlatformHint,
  cancelQueryPlatformHint,
  isEntryPointExist,
  ...operations
} = makeBridgeOperations(CommonUploadManagerChannels)

/** Uploads builds through the maker's tool, several at once. */
export const commonUploadManagerProxy = {
  bridge: {
    ...operations,
    /** To be asked before an upload. */
    utils: {
      initiateQueryPlatformHints: initiateQueryPlatformHint,
      grabQueryPlatformHints: grabQueryPlatformHint,
      cancelQueryPlatformHint,
      isPlatformEntryPointExist: isEntryPointExist,
    },
  },
  /** The output of all uploads: whoever follows one compares the id. */
  events: makeBridgeSubscribers({
    out: CommonUploadManagerChannels.out,
    err: CommonUploadManagerChannels.err,
  }),
}
