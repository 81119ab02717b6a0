import { text } from '../../../shared/core/codec.ts'
import { keptByMember } from '../../foundation/state/state.ts'

/** The id of the unfinished set-up that the member did not want to continue when they started a new one. */
export const keptPutAside = keptByMember('put-aside-game-setup', text)
