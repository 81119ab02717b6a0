import { buildSettings } from '../../shared/build-settings.ts'
import { decode, describeMismatchPaths } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { isKeyOfEnum } from '../../shared/core/enum.ts'
import { isLeft, rightOrNull } from '../../shared/core/result.ts'
import {
  BaseInnerAppVarsCodec,
  BaseRuntimeVarsCodec,
  channelName,
  intoAPIParamURLs,
} from '../../shared/frame/app-vars.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import { LatestManifestBuildConfiguration } from '../../shared/frame/build-configuration.ts'
import { NodePlatforms } from '../../shared/frame/platforms.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { combineURLPaths } from '../../shared/text/urls.ts'
import type { MainBridge } from '../bridge/bridge.ts'
import { getNimbrelCLIExeLibDirPath } from './tool-paths.ts'
import type { LibsDirPath } from './tool-paths.ts'

type Environment = Record<string, string | undefined>
type BuildVars = Record<string, string>

export interface ProcessFacts {
  env: Environment
  platform: NodePlatform
  arch: string
  buildVars?: BuildVars
}

/** Build values, and the environment variables that override them unless empty. */
const OVERRIDES = {
  CLIENT_ID: 'NIMBREL_CLIENT_ID',
  NAMESPACE: 'NIMBREL_NAMESPACE',
  NIMBREL_BASE_URL: 'NIMBREL_BASE_URL',
  NIMBREL_SELF_UPDATE_MECHANISM: 'NIMBREL_SELF_UPDATE_MECHANISM',
  GOOGLE_TRACKING_ID: 'NIMBREL_GOOGLE_TRACKING_ID',
  NIMBREL_WS_URL: 'NIMBREL_WS_URL',
}

function DEFAULT_AUTO_PATCH_FN(vars: BuildVars, env: Environment): void {
  for (const [key, variable] of Object.entries(OVERRIDES)) {
    const value = env[variable]
    if (value) vars[key] = value
  }
  vars['NIMBREL_SDK_RELEASE_URL'] = combineURLPaths(vars['CORVANE_CDN_URL']!, '/release.json')
}

function readVerboseLevel(value: string | undefined): number | false {
  if (!value) return false
  if (value === 'true') return 5
  const level = Number(value)
  return Number.isNaN(level) ? false : Math.max(level, 0)
}

function makeDirectives(vars: BuildVars, env: Environment) {
  const isOn = (variable: string) => env[variable] === 'true'
  return {
    DIRECTIVE_DEVELOPMENT_MODE:
      vars['BUILD_ENV'] === 'development' || isOn('NIMBREL_DESKTOP_ENABLE_DEV_MODE'),
    DIRECTIVE_SKIP_UPDATE: isOn('NIMBREL_DESKTOP_ENABLE_SKIP_UPDATE'),
    DIRECTIVE_MARK_PREVIEW_BUILD: vars['NIMBREL_MARK_BUILD_AS_PREVIEW'] === 'true',
    DIRECTIVE_ENABLE_VERIFY_FEATURE: isOn('NIMBREL_ENABLE_VERIFY'),
    DIRECTIVE_ENABLE_HARDWARE_ACCELERATION: isOn('NIMBREL_DESKTOP_ENABLE_HARDWARE_ACCELERATION'),
    DIRECTIVE_ENABLE_FEATURE_MULTIPLE_DEVICE: isOn('KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE'),
    DIRECTIVE_ENABLE_VERBOSE_LOGGING: readVerboseLevel(env['NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING']),
    DIRECTIVE_DISABLE_SIGNED_URL_REDACTION_ON_LOG: isOn(
      'NIMBREL_DESKTOP_DISABLE_SIGNED_URL_REDACTION_ON_LOG',
    ),
    DIRECTIVE_FORCE_ENABLE_PLAYTEST_EDIT: isOn('NIMBREL_FORCE_ENABLE_PLAYTEST_EDIT'),
    DIRECTIVE_E2E_AUTOMATION_TEST: isOn('KELVO_HUB_ENABLE_E2E_AUTOMATION_TEST'),
  }
}

/** `PAGE_PLATFORM` makes the page look as on another system, while the main process keeps working on the real one. */
function getProcessInfo({ platform, arch, buildVars }: ProcessFacts): AppVars['processInfo'] {
  const pagePlatform = buildVars?.['PAGE_PLATFORM']
  return { platform: isKeyOfEnum(pagePlatform, NodePlatforms) ? pagePlatform : platform, arch }
}
const getRuntimeVarsFromProcess = ({ env }: ProcessFacts): Environment => ({ ...env })
const getCompiletimeVars = (): BuildVars => ({ ...buildSettings.vars })

/**
 * The environment holds secrets of other programs, so the report only names the wrong fields and never shows values.
 */
function checkOrReport<T>(codec: Codec<T>, value: unknown): T | null {
  const checked = decode(codec, value)
  if (isLeft(checked)) {
    console.error(JSON.stringify(describeMismatchPaths(checked.left).split('\n'), null, 2))
    return null
  }
  return checked.right
}

/** Returns null when a setting or the environment is invalid, after printing what is wrong to the console. */
function generateFromProcess(
  libs: LibsDirPath,
  process: ProcessFacts,
  patch: (vars: BuildVars, env: Environment) => void = DEFAULT_AUTO_PATCH_FN,
): AppVars | null {
  const vars = { ...getCompiletimeVars(), ...process.buildVars }
  const runtime = checkOrReport(BaseRuntimeVarsCodec, getRuntimeVarsFromProcess(process))
  if (!runtime) return null
  try {
    patch(vars, runtime)
  } catch (thrown) {
    // An address in the build settings is invalid.
    console.error(thrown)
    return null
  }
  const inner = checkOrReport(BaseInnerAppVarsCodec, {
    ...vars,
    COMPLEX_LATEST_MANIFEST_BUILD_CONFIG: rightOrNull(
      LatestManifestBuildConfiguration.fromRawParam(
        vars['NIMBREL_BUILD_CONFIG_INFO_JSON'],
        vars['NIMBREL_BUILD_CONFIG_INFO_NUMBER'],
      ),
    ),
    ...makeDirectives(vars, runtime),
  })
  if (!inner) return null
  return {
    runtime,
    vars: inner,
    processInfo: getProcessInfo(process),
    libsAbsolutePaths: { NIMBREL_CLI: getNimbrelCLIExeLibDirPath(libs) },
  }
}

export const AppVarsHelper = {
  generateFromProcess,
  DEFAULT_AUTO_PATCH_FN,
  getProcessInfo,
  getRuntimeVarsFromProcess,
  getCompiletimeVars,
  intoAPIParamURLs,
}

export function makeAppVarsProvider(bridge: MainBridge, appVars: AppVars): void {
  bridge.makeIpcSyncObjectProvider(channelName.appVars.provide, appVars)
}
