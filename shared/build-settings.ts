/**
 * What is fixed when the hub is built: a studio's own build, a test or another brand replaces this one file.
 * Nothing here is a secret; whoever has the hub has these values.
 */
export const buildSettings = {
  /** The app variables before the environment overrides some of them. */
  vars: {
    APP_VERSION: '1.11.0',
    APP_ID: 'tx-kelvo-hub',
    PRODUCT_NAME: 'Kelvo Hub',
    REDIRECT_URI: 'kelvo-hub://',
    BUILD_ENV: 'production',
    NIMBREL_BASE_URL: 'https://backend.kelvo.example',
    NIMBREL_WS_URL: 'wss://events.kelvo.example',
    CORVANE_CDN_URL: 'https://cdn.kelvo.example',
    SELF_UPDATE_URL: 'https://download.kelvo.example/win32-x64/revamp',
    GOOGLE_TRACKING_ID: '',
    NIMBREL_BUILD_CONFIG_INFO_JSON:
      '{"provider":"local","gitHash":"","CI_PIPELINE_ID":"0","CI_PROJECT_PATH":"kelvo-hub"}',
    NIMBREL_BUILD_CONFIG_INFO_NUMBER: 'build.local.0',
  } as Record<string, string>,
}
