/** Small values that several screens share. */
import { buildSettings } from '../../../shared/build-settings.ts'

export { colorVariables } from './color-variables.ts'
export { transformPlatformName } from './platform-names.ts'
export { TableHeadIds } from './table-head-ids.ts'

// Keys of local storage
export const FEATURE_FLAG_KEY = 'feature-flag'
export const USER_FEATURE_FLAG_KEY = 'user-feature-flag'

// What the backend returns for empty values
export const DEFAULT_UUID = '00000000-0000-0000-0000-000000000000'
export const DEFAULT_CONFIGURATION_NAME = 'default configuration'
export const DEFAULT_TIME = '0001-01-01T00:00:00Z'

/** Used in a web-console address for a build without an id. */
export const UNKNOWN_BUILD_ID = 'null'

const { links } = buildSettings

/** Empty for links that this build does not have. Whatever would open them is hidden. */
export const DOCUMENTATION_LINK = {
  landingPage: links.documentation,
  smartbuildBlog: links.smartBuildArticle,
  smartbuildDocumentation: links.smartBuildGuide,
}
export const TOS_URL = links.termsOfService
export const PRIVACY_POLICY_URL = links.privacyPolicy

export const CHANNEL_NAME_MAXLENGTH = 80

/** The event socket tries to reconnect at this interval (in ms), and this many times. */
export const RECONNECT_INTERVAL = 10_000
export const RECONNECT_ATTEMPTS = 6

// Error codes of the backend that a screen handles in its own way, by name and by number.
export const CHANGE_PASSWORD_ERROR_CODES = { PASSWORD_IS_PWNED: 10583, 10583: 'PASSWORD_IS_PWNED' } as const
export const SUBSCRIBE_CHANNEL_ERROR_CODES = {
  SUBSCRIBE_CHANNEL_EXIST: 1190401402,
  1190401402: 'SUBSCRIBE_CHANNEL_EXIST',
} as const

export const DEFAULT_NAMESPACE_CONFIG = {
  diffcache: false,
  sdk_addon_playstation4: false,
  sdk_addon_playstation5: false,
  sdk_addon_xboxone: false,
  sdk_addon_xboxonegdk: false,
  sdk_addon_xsx: false,
  solsten: false,
  kelvo_connect: false,
}
