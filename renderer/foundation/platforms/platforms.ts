/** Names, icons and abilities of the platforms of builds, reports and accounts. */
export { makeAvailableBuilds, makeChangeListMap } from './available-builds.ts'
export { DesktopChecker } from './desktop-checker.ts'
export { getEngineIcon, PlatformIcon, PlatformSymbol } from './platform-icons.tsx'
export { PLATFORM } from './platform-ids.ts'
export {
  describePlatform,
  getPlatformLabel,
  labelPlatforms,
  platformHelper,
  usePlatformHelper,
} from './platform-labels.ts'
export { matchPCPlatform, TargetMatcher } from './target-matcher.ts'
