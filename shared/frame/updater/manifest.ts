/** The latest release in the update feed, and whether it is an update for the running hub. */
import { boolean, both, nothing, record, text, tuple, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { LatestManifestBuildConfigurationCodec } from '../build-configuration.ts'

export const LatestManifestCodec = both(
  record({
    arch: text,
    platform: text,
    /** The path of the installer, relative to the update URL. */
    fileName: text,
    version: text,
    checksum: record({ alg: text, hex: text }),
  }),
  LatestManifestBuildConfigurationCodec,
  'LatestManifest',
)
export type LatestManifest = TypeOf<typeof LatestManifestCodec>

/** How the latest release differs from the running one. */
export const LatestManifestDifferenceCodec = record(
  {
    currentVersion: text,
    latestGreaterThanCurrent: boolean,
    differentLatestAvailable: boolean,
    differentBuildConfigurationNumber: boolean,
  },
  'LatestManifestDifference',
)
export type LatestManifestDifference = TypeOf<typeof LatestManifestDifferenceCodec>

export const LatestManifestAvailableCodec = tuple(LatestManifestCodec, LatestManifestDifferenceCodec)
export type AvailableManifest = TypeOf<typeof LatestManifestAvailableCodec>

/** `[null]` means that the feed has no usable release, null that no check has succeeded yet. */
export const LatestManifestResultCodec = union(LatestManifestAvailableCodec, tuple(nothing), nothing)
export type LatestManifestResult = TypeOf<typeof LatestManifestResultCodec>

/** What makes a release an update: a higher version, or also a different build number. */
export type DetectionMode = 'default' | 'build_config_number'

export const LatestManifestAvailable = {
  modeFromString: (text: string | undefined): DetectionMode =>
    text === 'build_config_number' ? text : 'default',
  updateIsAvailable: (mode: DetectionMode, difference: LatestManifestDifference): boolean =>
    (mode === 'build_config_number' && difference.differentBuildConfigurationNumber) ||
    (difference.differentLatestAvailable && difference.latestGreaterThanCurrent),
}
