import { text } from '../../../shared/core/codec.ts'
import { keptByMember } from '../../foundation/state/state.ts'

/** The id of the half-done set-up in place of which the member has started a new one. */
export const keptPutAside = keptByMember('put-aside-game-setup', text)
