/** Installing, updating and repairing plain builds: what the rest of the downloader uses of it. */
export { makeBlockFetcher } from './block-fetcher.ts'
export { makeChecksums } from './checksums.ts'
export { getDifferPath, makeBuildInfoDifferBinding } from './differ.ts'
export { removeForgottenBlocks } from './forgotten-blocks.ts'
export { initInstall, removeLeftovers, resumeInstall } from './install.ts'
export { InstallController } from './install-controller.ts'
export type { InstallParams } from './install-controller.ts'
export { makeSpeedLimitState, speedLimitConfigInit } from './speed-limit.ts'
