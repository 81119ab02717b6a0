/** Starts a game whose build has come by itself, where the member wants that. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { TargetMatcher } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'
import type { UpdatedBuild } from './after-update.ts'
import type { TrackAutomation } from './track-wishes.ts'

/** Builds for Linux are never started without the member. */
const HOSTS: ReadonlySet<string> = new Set(['win32', 'darwin'])

interface Tools {
  host: { platform: string; arch: string }
  /** Empty when the build has none, or nobody can tell them. */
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
