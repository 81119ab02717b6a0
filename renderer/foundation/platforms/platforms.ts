/** Names, signs and abilities of the platforms that builds, reports and accounts speak of. */
export {
  BuildIndicatorHelper,
  makeAvailableBuilds,
  makeChangeListMap,
  VersionListStatePayloadCodec,
} from './available-builds.ts'
export type { AvailableBuilds } from './available-builds.ts'
export { DesktopChecker } from './desktop-checker.ts'
export { getEngineIcon, PlatformIcon, PlatformSymbol, UserProfilePlatformIcon } from './platform-icons.tsx'
export { EMPTY_PLATFORM, NMLArchs, PLATFORM } from './platform-ids.ts'
export type { NMLArch } from './platform-ids.ts'
export {
  describePlatform,
  getPlatformLabel,
  labelPlatforms,
  platformHelper,
  usePlatformHelper,
} from './platform-labels.ts'
export { matchNimbrelArch, matchNimbrelPlatform, matchPCPlatform, TargetMatcher } from './target-matcher.ts'
