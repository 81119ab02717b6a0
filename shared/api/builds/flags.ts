/** Flag bits: `FlagHelper` for the `flag` of builds and build channels, `PlatformFlag` for filtering versions. */

/** The flags that lists can be filtered by. */
export const FilterFlag = {
  hasBuild: 1,
  hasGameBinary: 2,
  /** A smart build, which the smart-build tool installs. A build without this bit is a plain build. */
  hasSmartBuild: 1024,
}

export const FlagHelper = {
  ...FilterFlag,
  hasMonolithicBuild: 2048,

  /** True when all the bits are set. */
  checkFlagBitwise: (value: number, bits: number): boolean => (value & bits) === bits,
  getFilterFlag: (bits: readonly number[]): number => bits.reduce((all, bit) => all | bit, 0),
}

export const isSmartBuild = ({ flag = 0 }: { flag?: number }): boolean =>
  FlagHelper.checkFlagBitwise(flag, FlagHelper.hasSmartBuild)

/** Filters the version list. `hasBuild`, for example, lists only versions that have a build. */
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
