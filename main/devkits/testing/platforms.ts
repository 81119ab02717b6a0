/** What the tests of installs need to know about each platform. */
import { expect } from 'vitest'

import { channels as androidChannels } from '../../../shared/devkits/android/channels.ts'
import type { InstallerChannels } from '../../../shared/devkits/installer.ts'
import { iOSChannel } from '../../../shared/devkits/ios/channels.ts'
import { nintendoSwitchChannel } from '../../../shared/devkits/nintendo-switch/channels.ts'
import { channels as ps4Channels } from '../../../shared/devkits/ps4/channels.ts'
import { channels as ps5Channels } from '../../../shared/devkits/ps5/channels.ts'
import type { TestHubOptions } from '../../../test/harness/hub.ts'
import { placeAndroidSDK, SAMPLE_ANDROID_DEVICES } from '../../../test/tools/android/place-adb.ts'
import type { SampleDevkit } from '../../../test/tools/devkits/desk.ts'
import { placeIosTools, SAMPLE_IOS_DEVICES } from '../../../test/tools/ios/place-ios-tools.ts'
import {
  placeNintendoSDK,
  SAMPLE_SWITCH_DEVKITS,
} from '../../../test/tools/nintendo-switch/place-control-target.ts'
import {
  placeOrbisSDK,
  placeProsperoSDK,
  SAMPLE_PS4_DEVKITS,
  SAMPLE_PS5_DEVKITS,
} from '../../../test/tools/playstation/place-playstation-sdk.ts'

/**
 * One row of the table that lets the same install tests run against every platform. A test calls
 * place first, starts a hub with the options it returns, then enqueues what command builds for the
 * devkit. The result of describeEnd may contain a vitest matcher, as for PS5 with an empty log, so
 * compare it with toEqual and not by identity.
 */
export interface TestedPlatform {
  name: string
  /**
   * The command and progress types differ per platform and are widened to object here, so the
   * compiler does not check that a command fits its channels.
   */
  channels: InstallerChannels<object, object>
  /** Puts fake tools and devkits into the folder, and returns the options with which the hub finds them. */
  place(folder: string): Promise<TestHubOptions>
  devkit: SampleDevkit
  /**
   * Builds the message for the platform's enqueue channel. The first argument is whatever the
   * platform identifies a devkit by: a serial number, a device id, an IP address or a host name.
   */
  command(address: string, build: string): object
  /**
   * Written without the dot.
   */
  extension: string
  /** Whether the tool reports how much of the build has arrived. */
  hasProgress: boolean
  /** The command of the tool that installs. */
  installCommand: string
  /**
   * The error names expected for a build that is not found, for several candidates, for a build
   * that cannot be read and for an install that fails. Two keys may share a name: iOS and Nintendo
   * Switch use their install error for unreadable builds too.
   */
  errors: Record<'missing' | 'ambiguous' | 'unreadable' | 'install', string>
  /** Returns the data of a failed install for the tool's exit code and stderr. */
  describeEnd(code: number | null, log: unknown): object
}

/**
 * Shared by PS4 and PS5, whose install commands have the same shape.
 */
const makePlayStationCommand = (hostName: string, appDirectory: string) => ({
  hostName,
  appDirectory,
  additionalData: { gameName: 'Comet' },
})

/**
 * The field is called adbLog for iOS and Nintendo Switch as well. For example, code 1 with the log
 * 'no space' gives { code: 1, adbLog: 'no space' }.
 */
const withAdbLog = (code: number | null, adbLog: unknown) => ({ code, adbLog })

/**
 * The casts to never let each platform's narrower channel types into the common, widened field.
 */
export const PLATFORMS: TestedPlatform[] = [
  {
    name: 'Android',
    channels: androidChannels.installer as never,
    // Android's folder is passed through buildVars, not through env as for the consoles.
    async place(folder) {
      await placeAndroidSDK(folder)
      return { buildVars: { ANDROID_SDK_DIR: folder } }
    },
    devkit: SAMPLE_ANDROID_DEVICES[0]!,
    command: (serialNumber, appDirectory) => ({
      serialNumber,
      appDirectory,
      additionalData: { gameName: 'Comet' },
    }),
    extension: 'apk',
    hasProgress: false,
    installCommand: 'install',
    errors: {
      missing: 'AndroidFindApkObbMissing',
      ambiguous: 'AndroidFindApkObbAmbiguous',
      unreadable: 'AndroidFindApkObbUnknownError',
      install: 'AndroidInstallUnknownError',
    },
    describeEnd: withAdbLog,
  },
  {
    name: 'iOS',
    channels: iOSChannel.installer as never,
    // The tools and the home folder share one folder, but only libsDir is returned for the hub.
    async place(folder) {
      await placeIosTools({ libsDir: folder, home: folder })
      return { libsDir: folder }
    },
    devkit: SAMPLE_IOS_DEVICES[0]!,
    // The device name is fixed, whichever device id is passed.
    command: (deviceId, appPath) => ({ deviceId, appPath, deviceName: 'QA phone 2' }),
    extension: 'ipa',
    hasProgress: true,
    installCommand: 'ideviceinstaller',
    errors: {
      missing: 'IosFindIpaMissing',
      ambiguous: 'IosFindIpaAmbiguous',
      unreadable: 'IosInstallUnknownError',
      install: 'IosInstallUnknownError',
    },
    describeEnd: withAdbLog,
  },
  {
    name: 'Nintendo Switch',
    channels: nintendoSwitchChannel.installer as never,
    async place(folder) {
      await placeNintendoSDK(folder)
      return { env: { NINTENDO_SDK_ROOT: folder } }
    },
    devkit: SAMPLE_SWITCH_DEVKITS[0]!,
    command: (ipAddress, appPath) => ({ ipAddress, appPath }),
    extension: 'nsp',
    hasProgress: true,
    installCommand: 'install-application',
    errors: {
      missing: 'NintendoSwitchFindNspMissing',
      ambiguous: 'NintendoSwitchFindNspAmbiguous',
      unreadable: 'NintendoInstallUnknownError',
      install: 'NintendoInstallUnknownError',
    },
    describeEnd: withAdbLog,
  },
  {
    name: 'PS4',
    channels: ps4Channels.installer as never,
    // PS4 and PS5 are both found through SCE_ROOT_DIR, so merging the options of the two leaves
    // only one of the folders in effect.
    async place(folder) {
      await placeOrbisSDK({ sdkDir: folder, home: folder })
      return { env: { SCE_ROOT_DIR: folder } }
    },
    devkit: SAMPLE_PS4_DEVKITS[0]!,
    command: makePlayStationCommand,
    extension: 'pkg',
    hasProgress: false,
    installCommand: 'pkg-install',
    errors: {
      missing: 'PS4FindPkgMissing',
      ambiguous: 'PS4FindPkgAmbiguous',
      unreadable: 'PS4FindPkgUnknownError',
      install: 'PS4InstallUnknownError',
    },
    // A failed PS4 install reports only the exit code; the log that is passed in is dropped.
    describeEnd: (code) => ({ code }),
  },
  {
    name: 'PS5',
    channels: ps5Channels.installer as never,
    async place(folder) {
      await placeProsperoSDK({ sdkDir: folder, home: folder })
      return { env: { SCE_ROOT_DIR: folder } }
    },
    devkit: SAMPLE_PS5_DEVKITS[0]!,
    command: makePlayStationCommand,
    extension: 'pkg',
    hasProgress: true,
    installCommand: 'package install',
    errors: {
      missing: 'PS5FindPkgMissing',
      ambiguous: 'PS5FindPkgAmbiguous',
      unreadable: 'PS5FindPkgUnknownError',
      install: 'PS5InstallUnknownError',
    },
    // This tool draws its progress on stderr.
    describeEnd: (code, log) => ({ code, prosperoLog: log || expect.stringMatching(/^0%=+100%\r\n=*$/) }),
  },
]
