/** A build target is a platform and an architecture, written "windows::x64". */
import { nameOf, oneOf } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'

/**
 * These are the names that can stand before `::` in a build target. `is` below takes only these
 * names, so a misspelt platform there fails to type-check.
 */
export const GamePlatformNames = Enum(
  'ps5',
  'ps4',
  'windows',
  'windows-server',
  'linux',
  'linux-server',
  'xboxonegdk',
  'xsx',
  'android',
  'nintendo-switch',
  'macos',
  'ios',
)
export type GamePlatformName = NameOf<typeof GamePlatformNames>
export const GamePlatformNamesCodec = nameOf(GamePlatformNames)

/** The backend writes 32 bits as "x32", except on Android, where it is "x86". */
export const buildTargets = [
  'linux-server::x64',
  'linux-server::x32',
  'linux::x64',
  'linux::x32',
  'windows-server::x64',
  'windows-server::x32',
  'windows::x64',
  'windows::x32',
  'xboxonegdk::x64',
  'xsx::x64',
  'ps5::x64',
  'ps4::x64',
  'android::x86_64',
  'android::x86',
  'android::arm64-v8a',
  'android::armeabi-v7a',
  'nintendo-switch::x64',
  'macos::arm64',
  'macos::x64',
  'ios::arm64',
] as const
export const BuildTargetCodec = oneOf(...buildTargets)
export type BuildTarget = TypeOf<typeof BuildTargetCodec>

/**
 * The conditional type distributes over the union, so each target yields its own pair:
 * "ios::arm64" gives platform "ios" with arch "arm64". Pairs absent from `buildTargets` therefore
 * do not type-check.
 */
type Parts<Target> = Target extends `${infer Platform}::${infer Arch}`
  ? { platform: Platform; arch: Arch }
  : never
export type PlatformArch = Parts<BuildTarget>

interface OfPlatform {
  platform: string
}

/**
 * Builds a predicate that compares whole names, so "windows" would not match "windows-server". An
 * unknown platform gives false.
 */
const is =
  (...names: GamePlatformName[]) =>
  ({ platform }: OfPlatform): boolean =>
    names.some((name) => name === platform)

export const BuildTargetHelper = {
  /** Returns null for a combination that is no build target. */
  fromBuild(build: { platform_name: string; platform_architecture: string }): BuildTarget | null {
    // "windows" and "x64" become "windows::x64", which is listed. "windows" and "x86" become
    // "windows::x86", which is not, so the result is null.
    const target = `${build.platform_name}::${build.platform_architecture}`
    return BuildTargetCodec.is(target) ? target : null
  },
  toPlatformArch(target: BuildTarget): PlatformArch {
    const [platform, arch] = target.split('::')
    // The cast holds because every entry of `buildTargets` contains `::` exactly once.
    return { platform, arch } as PlatformArch
  },
  isXbox: is('xboxonegdk', 'xsx'),
  isPS5: is('ps5'),
  isPS4: is('ps4'),
  isAndroid: is('android'),
  isNintendoSwitch: is('nintendo-switch'),
  isMacOs: is('macos'),
  isIOS: is('ios'),
}
