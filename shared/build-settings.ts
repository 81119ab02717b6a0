/**
 * Settings that are fixed when the hub is built. A custom build for a studio or another brand replaces only this file.
 * Don't put secrets here: anybody who has the hub can read these values.
 */
export const buildSettings = {
  /** Default app variables. The environment can override some of them. */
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
    /** The icon in the list of installed programs of Windows. "npm run package" puts it next to the installer. */
    ICON_URL: 'https://download.kelvo.example/win32-x64/revamp/icon.ico',
    GOOGLE_TRACKING_ID: '',
    NIMBREL_BUILD_CONFIG_INFO_JSON:
      '{"provider":"local","gitHash":"","CI_PIPELINE_ID":"0","CI_PROJECT_PATH":"kelvo-hub"}',
    NIMBREL_BUILD_CONFIG_INFO_NUMBER: 'build.local.0',
  } as Record<string, string>,
  /** The backend's assistant service recognises the hub's requests by these values. */
  requestSigning: { label: 'kelvo-hub-assistant-request-sign-1', clientId: 'kelvo-hub-build' },
  /** The text that a studio's local blocks cache returns from its health check. */
  localBlocksCacheSignature: 'kelvo-blocks-cache-1',
  /** The backend's role ids. An empty id matches no role. */
  roles: {
    admin: '5c1f0a7be2d94d3f8a6b4f27c9e01a10',
    developer: '5c1f0a7be2d94d3f8a6b4f27c9e01a20',
    guest: '5c1f0a7be2d94d3f8a6b4f27c9e01a30',
    user: '5c1f0a7be2d94d3f8a6b4f27c9e01a40',
    qa: '5c1f0a7be2d94d3f8a6b4f27c9e01a50',
  },
  support: { email: 'support@kelvo.example' },
  /** The page hides links whose address is empty. */
  links: {
    documentation: 'https://docs.kelvo.example/',
    smartBuildArticle: 'https://docs.kelvo.example/articles/smart-builds/',
    smartBuildGuide: 'https://docs.kelvo.example/guides/smart-builds/',
    releaseNotes: 'https://docs.kelvo.example/release-notes/',
    androidGuide: 'https://docs.kelvo.example/guides/pair-android-devices/',
    localCacheGuide: 'https://docs.kelvo.example/guides/local-cache-server/',
    buildServerGuide: 'https://docs.kelvo.example/guides/upload-from-a-build-server/',
    crashGuide: 'https://docs.kelvo.example/guides/collect-a-crash/',
    crashVideoGuide: 'https://docs.kelvo.example/guides/record-a-crash/',
    issueGuide: 'https://docs.kelvo.example/guides/report-while-you-play/',
    playtestGuide: 'https://docs.kelvo.example/guides/playtests/',
    channelGuide: 'https://docs.kelvo.example/guides/channels/',
    crashLimitHelp: 'https://docs.kelvo.example/guides/crash-limit/',
    discord: 'https://discord.kelvo.example/',
    roadmap: 'https://roadmap.kelvo.example/',
    termsOfService: 'https://www.kelvo.example/terms/',
    privacyPolicy: 'https://www.kelvo.example/privacy/',
  },
  /** A public page that measures the member's connection speed. If it is empty, the hub shows no estimates. */
  speedTest: { address: 'https://fast.com/' },
  /** The sign-in page of the issue tracker, and the icon of links from tickets to the web console. */
  jira: {
    authorizeUrl: 'https://auth.atlassian.com/authorize',
    apiAudience: 'api.atlassian.com',
    ticketIcon: 'https://backend.kelvo.example/favicon.ico',
  },
  /** Usage events are sent here, but only if `GOOGLE_TRACKING_ID` is set too. */
  analytics: { origin: 'https://www.google-analytics.com' },
}
