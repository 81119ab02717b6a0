/** The bits by which the backend marks builds, and those by which it filters versions. */

/** Those that lists can be filtered by. */
export const FilterFlag = {
  hasBuild: 1,
  hasGameBinary: 2,
  /** Installed by the smart-build installer; any other build is a plain one. */
  hasSmartBuild: 1024,
}

export const FlagHelper = {
  ...FilterFlag,
  hasMonolithicBuild: 2048,

  /** Whether every one of the bits is set. */
  checkFlagBitwise: (value: number, bits: number): boolean => (value & bits) === bits,
  getFilterFlag: (bits: readonly number[]): number => bits.reduce((all, bit) => all | bit, 0),
}

export const isSmartBuild = ({ flag = 0 }: { flag?: number }): boolean =>
  FlagHelper.checkFlagBitwise(flag, FlagHelper.hasSmartBuild)

/** For the version list, such as `hasBuild` for the versions that hold a build. */
export const PlatformFlag = {
  hasBuild: 1,
  hasGameBinary: 2,
  hasTest: 4,
  hasSniffTest: 8,
  hasSmokeTest: 16,
  hasSanityTest: 32,
  hasBuildLog: 64,
  hasUtrace: 128,
}
