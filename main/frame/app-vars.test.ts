import { afterEach, expect, test, vi } from 'vitest'

import { AppVarsHelper } from './app-vars.ts'
import type { ProcessFacts } from './app-vars.ts'
import { LibsDirPathHelper } from './tool-paths.ts'

afterEach(() => vi.restoreAllMocks())

const machine = { platform: 'win32', arch: 'x64' } as const
const libs = LibsDirPathHelper.createDefault({ appDir: 'hub', ...machine })
const generate = (facts: Partial<ProcessFacts>) =>
  AppVarsHelper.generateFromProcess(libs, { ...machine, env: {}, ...facts })

const built = AppVarsHelper.getCompiletimeVars()

test.each<[string, string | undefined, string, unknown]>([
  ['NIMBREL_BASE_URL', 'https://other.example', 'NIMBREL_BASE_URL', 'https://other.example'],
  ['NIMBREL_BASE_URL', '', 'NIMBREL_BASE_URL', built['NIMBREL_BASE_URL']],
  ['NIMBREL_WS_URL', 'wss://other.example', 'NIMBREL_WS_URL', 'wss://other.example'],
  ['NIMBREL_GOOGLE_TRACKING_ID', 'G-1', 'GOOGLE_TRACKING_ID', 'G-1'],
  ['NIMBREL_CLIENT_ID', 'client', 'CLIENT_ID', 'client'],
  ['NIMBREL_NAMESPACE', 'studio', 'NAMESPACE', 'studio'],
  ['CORVANE_CDN_URL', 'https://other.example', 'CORVANE_CDN_URL', built['CORVANE_CDN_URL']],
  ['NIMBREL_DESKTOP_ENABLE_DEV_MODE', 'true', 'DIRECTIVE_DEVELOPMENT_MODE', true],
  ['NIMBREL_DESKTOP_ENABLE_DEV_MODE', 'TRUE', 'DIRECTIVE_DEVELOPMENT_MODE', false],
  ['NIMBREL_DESKTOP_ENABLE_SKIP_UPDATE', '1', 'DIRECTIVE_SKIP_UPDATE', false],
  ['NIMBREL_DESKTOP_ENABLE_SKIP_UPDATE', 'true', 'DIRECTIVE_SKIP_UPDATE', true],
  ['NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING', undefined, 'DIRECTIVE_ENABLE_VERBOSE_LOGGING', false],
  ['NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING', 'true', 'DIRECTIVE_ENABLE_VERBOSE_LOGGING', 5],
  ['NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING', '3', 'DIRECTIVE_ENABLE_VERBOSE_LOGGING', 3],
  ['NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING', 'abc', 'DIRECTIVE_ENABLE_VERBOSE_LOGGING', false],
])('%s=%s sets %s to %s', (variable, value, key, expected) => {
  const appVars = generate({ env: { [variable]: value } })
  expect(appVars?.vars).toHaveProperty(key, expected)
})

test.each(['https://cdn.example', 'https://cdn.example/'])(
  'the address of the release feed below %s has a single slash',
  (cdn) => {
    const appVars = generate({ buildVars: { CORVANE_CDN_URL: cdn } })
    expect(appVars?.vars.NIMBREL_SDK_RELEASE_URL).toBe('https://cdn.example/release.json')
  },
)

test('a missing setting or an invalid address fails, and the report shows no value', () => {
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const wrong = { PRODUCT_NAME: 5, CORVANE_CDN_URL: 'https://cdn.example' } as unknown as Record<
    string,
    string
  >
  expect(generate({ buildVars: wrong })).toBeNull()
  expect(printed.mock.calls).toEqual([[expect.stringMatching(/supplied to .*PRODUCT_NAME: string/)]])
  expect(generate({ buildVars: { CORVANE_CDN_URL: 'nowhere' } })).toBeNull()
})
