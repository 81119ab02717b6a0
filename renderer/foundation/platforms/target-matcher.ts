/** Whether this machine can run or deploy a build. */
import { NMLArchs, PLATFORM } from './platform-ids.ts'

interface Target {
  /** A build's platform, or the machine's platform as the app variables name it ("win32"). */
  platform: string
  arch: string
}

const playable = new Map<string, readonly string[]>([
  ['win32', [PLATFORM.windows, PLATFORM.windowsServer]],
  ['linux', [PLATFORM.linux, PLATFORM.linuxServer]],
  ['darwin', [PLATFORM.macOS]],
])

const deployable = new Map<string, readonly string[]>([
  [
    'win32',
    [
      PLATFORM.ps5,
      PLATFORM.ps4,
      PLATFORM.android,
      PLATFORM.nintendoSwitch,
      PLATFORM.xboxOneGdk,
      PLATFORM.xsx,
    ],
  ],
  ['darwin', [PLATFORM.iOS]],
])

const includes = (platforms: readonly string[] | undefined, platform: string) =>
  platforms?.includes(platform) ?? false

export const matchNimbrelPlatform = (platform: string, hostPlatform: string): boolean =>
  includes(playable.get(hostPlatform), platform)

export const matchNimbrelArch = (arch: string, hostArch: string): boolean =>
  Object.hasOwn(NMLArchs, arch) && arch === hostArch

/** True for platforms whose builds run on a computer, though perhaps not on this one. */
export const matchPCPlatform = (platform: string): boolean =>
  [...playable.values()].some((platforms) => platforms.includes(platform))

export const TargetMatcher = {
  matchForPlay: (build: Target, host: Target): boolean =>
    matchNimbrelPlatform(build.platform, host.platform) && matchNimbrelArch(build.arch, host.arch),
  /** Whether this machine can install the build on a connected devkit or device. */
  matchForDeploy: (build: Target, hostPlatform: string): boolean =>
    includes(deployable.get(hostPlatform), build.platform),
  matchForInexecutablePCBuild: (build: Target): boolean => matchPCPlatform(build.platform),
}
