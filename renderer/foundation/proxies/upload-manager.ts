import { CommonUploadManagerChannels } from '../../../shared/installers/upload-channels.ts'
import { makeSubscriber } from '../bridge/bridge.ts'
import { makeBridgeOperations } from '../bridge/operations.ts'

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
  events: {
    get out() {
      return makeSubscriber(CommonUploadManagerChannels.out)
    },
    get err() {
      return makeSubscriber(CommonUploadManagerChannels.err)
    },
  },
}
