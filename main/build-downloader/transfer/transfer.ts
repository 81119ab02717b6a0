/** Installing, updating and repairing plain builds: what the rest of the downloader uses of it. */
export {
  deleteDirIfEmpty,
  deleteDirUpToBasePath,
  deleteFileUpToBasePath,
  ensureDirUpToBasepath,
  ensureFileForInstall,
  purgePath,
  tryLstat,
} from './bounded-files.ts'
export { makeBlockFetcher } from './block-fetcher.ts'
export type { BlockFetcher } from './block-fetcher.ts'
export { makeChecksums } from './checksums.ts'
export type { Checksums } from './checksums.ts'
export { getDifferPath, makeBuildInfoDifferBinding } from './differ.ts'
export type { BuildInfoDifferBinding } from './differ.ts'
export { isInside, resolveInside } from './inside.ts'
export { initInstall, resumeInstall } from './install.ts'
export { InstallController } from './install-controller.ts'
export type { InstallControllerEvents, InstallParams, ProgressAnnouncement } from './install-controller.ts'
export type { InstallLogEntry } from './install-logger.ts'
export type { PreparedInstall } from './prepare.ts'
export { makeSpeedLimitState, speedLimitConfigInit } from './speed-limit.ts'
export type { SpeedLimitState, SpeedLimitValues } from './speed-limit.ts'
export { startAhead } from './start-ahead.ts'
