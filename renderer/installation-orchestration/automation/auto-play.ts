/** Starts the game after an automatic update, if the member has turned that on. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { TargetMatcher } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'
import type { UpdatedBuild } from './after-update.ts'
import type { TrackAutomation } from './track-wishes.ts'

/** Linux builds are never started automatically. */
const HOSTS: ReadonlySet<string> = new Set(['win32', 'darwin'])

interface Tools {
  host: { platform: string; arch: string }
  /** Empty if the build has none, or if they cannot be read. */
  fetchDefaultArguments(): Promise<string>
  play(launchArgument: string): Promise<Result<unknown, unknown>>
  warn(text: string): void
}

export async function playUpdated(
  { track, target }: Pick<UpdatedBuild, 'track' | 'target'>,
  wish: Pick<TrackAutomation, 'autoPlay' | 'launchArgument'> | undefined,
  { host, fetchDefaultArguments, play, warn }: Tools,
): Promise<void> {
  if (!wish?.autoPlay || !HOSTS.has(host.platform) || !TargetMatcher.matchForPlay(target, host)) return
  const ofTrack = host.platform === 'win32' ? track.launch_argument : ''
  const launchArgument = wish.launchArgument ?? (ofTrack || (await fetchDefaultArguments()))
  if (!launchArgument) {
    warn(t('autoPlayMac.toast.cannotGetLaunchArguments'))
  }
  if (isLeft(await play(launchArgument))) warn(t('autoPlayMac.toast.gameCannotBePlayed'))
}
