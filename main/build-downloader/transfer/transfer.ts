/** Installs, updates and repairs plain builds. The rest of the downloader uses only what is exported here. */
export { makeBlockFetcher } from './block-fetcher.ts'
export { makeChecksums } from './checksums.ts'
export { getDifferPath, makeBuildInfoDifferBinding } from './differ.ts'
export { removeForgottenBlocks } from './forgotten-blocks.ts'
export { initInstall, removeLeftovers, resumeInstall } from './install.ts'
export { InstallController } from './install-controller.ts'
export type { InstallParams } from './install-controller.ts'
export { makeSpeedLimitState, speedLimitConfigInit } from './speed-limit.ts'
