/** Builds that are to go, but of which files stay: another program uses them, or the system refuses to remove them. */
import { channelTable, publication } from '../bridge/channels.ts'
import { list, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const HeldBuildCodec = record(
  {
    controlId: text,
    folder: text,
    /** Those that are known to use the build, for the member to close. */
    programs: list(text),
  },
  'HeldBuild',
)
export type HeldBuild = TypeOf<typeof HeldBuildCodec>

export const HeldBuildsChannels = channelTable('/module/heldBuilds', {
  /** Told once for each build. The page goes on trying to remove it. */
  held: publication(HeldBuildCodec),
})
