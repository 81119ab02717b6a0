/** The hub's configuration. The main process creates it once, and the page reads the same record. */
import { channelTable, syncObject } from '../bridge/channels.ts'
import {
  boolean,
  dictionary,
  literal,
  nullable,
  number,
  optional,
  record,
  text,
  union,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { LatestManifestBuildConfigurationCodec } from './build-configuration.ts'
import { NodePlatformsCodec } from './platforms.ts'

export const BaseRuntimeVarsCodec = dictionary(optional(text), 'BaseRuntimeVars')

export const BaseInnerAppVarsCodec = record(
  {
    APP_VERSION: text,
    APP_ID: text,
    PRODUCT_NAME: text,
    REDIRECT_URI: text,
    BUILD_ENV: text,
    NIMBREL_BASE_URL: text,
    NIMBREL_WS_URL: text,
    CORVANE_CDN_URL: text,
    NIMBREL_SDK_RELEASE_URL: text,
    COMPLEX_LATEST_MANIFEST_BUILD_CONFIG: nullable(LatestManifestBuildConfigurationCodec),
    SELF_UPDATE_URL: optional(text),
    GOOGLE_TRACKING_ID: optional(text),
    CLIENT_ID: optional(text),
    NAMESPACE: optional(text),
    DEBUG_OVERRIDE_LOGIN_URL: optional(text),
    NIMBREL_SELF_UPDATE_MECHANISM: optional(text),
    NIMBREL_ENABLE_EASTER_EGG: optional(text),
    NIMBREL_MARK_BUILD_AS_PREVIEW: optional(text),
    NIMBREL_BUILD_CONFIG_INFO_JSON: optional(text),
    NIMBREL_BUILD_CONFIG_INFO_NUMBER: optional(text),
    SKIP_DIFF_CACHE: optional(text),
    DIRECTIVE_DEVELOPMENT_MODE: boolean,
    DIRECTIVE_SKIP_UPDATE: boolean,
    DIRECTIVE_MARK_PREVIEW_BUILD: boolean,
    DIRECTIVE_ENABLE_VERIFY_FEATURE: boolean,
    DIRECTIVE_ENABLE_HARDWARE_ACCELERATION: boolean,
    DIRECTIVE_ENABLE_FEATURE_MULTIPLE_DEVICE: boolean,
    DIRECTIVE_ENABLE_VERBOSE_LOGGING: union(number, literal(false)),
    DIRECTIVE_DISABLE_SIGNED_URL_REDACTION_ON_LOG: boolean,
    DIRECTIVE_FORCE_ENABLE_PLAYTEST_EDIT: boolean,
    DIRECTIVE_E2E_AUTOMATION_TEST: boolean,
  },
  'BaseInnerAppVars',
)

export const AppVarsCodec = record(
  {
    runtime: BaseRuntimeVarsCodec,
    vars: BaseInnerAppVarsCodec,
    processInfo: record({ platform: NodePlatformsCodec, arch: text }),
    libsAbsolutePaths: record({ NIMBREL_CLI: text }),
  },
  'AppVars',
)
export type AppVars = TypeOf<typeof AppVarsCodec>

export const channelName = { appVars: channelTable('module/app-vars', { provide: syncObject(AppVarsCodec) }) }

/** The base URLs of the backend and of downloads. */
export interface APIParamURLs {
  baseUrl: string
  cdnBaseURL: string
  desktopReleaseURL: string | undefined
  sdkReleaseURL: string
  desktopRedirectURL: string
}

export const intoAPIParamURLs = ({ vars }: AppVars): APIParamURLs => ({
  baseUrl: vars.NIMBREL_BASE_URL,
  cdnBaseURL: vars.CORVANE_CDN_URL,
  desktopReleaseURL: vars.SELF_UPDATE_URL,
  sdkReleaseURL: vars.NIMBREL_SDK_RELEASE_URL,
  desktopRedirectURL: vars.REDIRECT_URI,
})

/** Tells by its URL whether the backend is for development, staging or production. */
export function getEnvironment({ vars }: AppVars): 'DEV' | 'STG' | 'PROD' {
  if (vars.NIMBREL_BASE_URL.startsWith('https://develop.')) return 'DEV'
  return vars.NIMBREL_BASE_URL.startsWith('https://staging.') ? 'STG' : 'PROD'
}
