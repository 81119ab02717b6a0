/** Published downloads: the SDK with its console add-ons, tools, and the hub itself. */
import { list, nullable, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'

/**
 * Each name is also a field of `DownloadableSdkDataCodec`. A platform added only here would have
 * no checked field there.
 */
export const SDKPlatform = Enum(
  'sdk',
  'sdk_addon_playstation4',
  'sdk_addon_playstation5',
  'sdk_addon_xboxone',
  'sdk_addon_xboxonegdk',
  'sdk_addon_xsx',
)
/**
 * Puts the command-line tool before the SDK platforms. `client_symbol_proxy` and `local_cache` are
 * fields of the feed too, but not keys in this list.
 */
export const SDK_PLATFORM_KEYS = ['cli', ...Object.values(SDKPlatform)] as const

/**
 * `size` must be a string here: a file with `size: 5` makes the whole feed fail. The macOS feed
 * below differs, as its sizes are numbers.
 */
export const DownloadableFileCodec = record(
  {
    type: text,
    filename: text,
    url: text,
    sha512: text,
    /** The size in bytes, as a string. */
    size: text,
  },
  'DownloadableFile',
)

/**
 * `files` may be null but must be present, so code that lists the files has to handle null.
 */
export const SDKCodec = record(
  { version: text, releaseNotesURL: text, date: text, files: nullable(list(DownloadableFileCodec)) },
  'SDK',
)
export type SDK = TypeOf<typeof SDKCodec>

export const SDKLatestContentCodec = record({ latest: SDKCodec }, 'SDKLatestContent')
/** Older releases. */
export const SDKOtherContentCodec = record({ other: nullable(list(SDKCodec)) }, 'SDKOtherContent')
/**
 * Joins the two shapes above. `other` is null, not absent, when there is no list of older
 * releases.
 */
export const SDKContentCodec = record({ latest: SDKCodec, other: nullable(list(SDKCodec)) }, 'SDKContent')

/**
 * Only `sdk` is required, so `{ cli: … }` alone is rejected. `release.json`, `sdk_release.json`
 * and `cli_release.json` are all checked with this codec, so the rule holds for the CLI feed as
 * well.
 */
export const DownloadableSdkDataCodec = record(
  {
    sdk: SDKContentCodec,
    sdk_addon_playstation4: optional(SDKContentCodec),
    sdk_addon_playstation5: optional(SDKContentCodec),
    sdk_addon_xboxone: optional(SDKContentCodec),
    sdk_addon_xboxonegdk: optional(SDKContentCodec),
    sdk_addon_xsx: optional(SDKContentCodec),
    client_symbol_proxy: optional(SDKContentCodec),
    local_cache: optional(SDKContentCodec),
    cli: optional(SDKContentCodec),
  },
  'DownloadableSdkData',
)

/**
 * No field is required, so `{}` passes. A key that isn't listed is ignored, not checked:
 * `sdk_addon_playstation5` may hold even a plain string.
 */
export const DownloadableLatestSdkDataCodec = record(
  {
    client_symbol_proxy: optional(SDKLatestContentCodec),
    local_cache: optional(SDKLatestContentCodec),
    sdk: optional(SDKLatestContentCodec),
    cli: optional(SDKLatestContentCodec),
    sdk_addon_xsx: optional(SDKLatestContentCodec),
    sdk_addon_xboxone: optional(SDKLatestContentCodec),
    sdk_addon_xboxonegdk: optional(SDKLatestContentCodec),
  },
  'DownloadableLatestSdkData',
)

/**
 * Has the same keys as the codec above, but each entry holds only `other`. An entry may be absent,
 * while one that is present needs its `other` key, if only as null.
 */
export const DownloadableOtherSdkDataCodec = record(
  {
    client_symbol_proxy: optional(SDKOtherContentCodec),
    local_cache: optional(SDKOtherContentCodec),
    sdk: optional(SDKOtherContentCodec),
    cli: optional(SDKOtherContentCodec),
    sdk_addon_xsx: optional(SDKOtherContentCodec),
    sdk_addon_xboxone: optional(SDKOtherContentCodec),
    sdk_addon_xboxonegdk: optional(SDKOtherContentCodec),
  },
  'DownloadableOtherSdkData',
)

/** A release of the hub. */
export const DownloadableDesktopAppDataCodec = record(
  {
    version: text,
    fileName: text,
    arch: text,
    platform: text,
    checksum: record({ alg: text, hex: text }),
  },
  'DownloadableDesktopAppData',
)

/**
 * The content of the macOS feed. The feed is YAML, so `fetchUnauthorizedDownloadableMacAppData` returns the response
 * unparsed.
 */
export const DownloadableMacAppDataCodec = record(
  {
    version: text,
    files: list(record({ url: text, sha512: text, size: number })),
    path: text,
    sha512: text,
    releaseDate: text,
  },
  'DownloadableMacAppData',
)
