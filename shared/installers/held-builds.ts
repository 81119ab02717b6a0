/**
 * Builds that could not be removed completely, because another program uses their files or the system refuses to
 * delete them.
 */
import { channelTable, publication } from '../bridge/channels.ts'
import { list, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const HeldBuildCodec = record(
  {
    controlId: text,
    folder: text,
    /** The programs that are known to use the build. The member has to close them. */
    programs: list(text),
  },
  'HeldBuild',
)
export type HeldBuild = TypeOf<typeof HeldBuildCodec>

export const HeldBuildsChannels = channelTable('/module/heldBuilds', {
  /** Sent once per build. The page keeps trying to remove it. */
  held: publication(HeldBuildCodec),
})
