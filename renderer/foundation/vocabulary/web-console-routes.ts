/**
 * Parts of the addresses in the maker's web console, which is at the backend's address under "/admin/". The hub only
 * links to it: its own router never uses these.
 */
export const mainMenus = {
  chooseGame: 'choose-game',
  namespace: 'namespace',
  games: 'games',
  mySection: 'my-section',
  myProfile: 'my-profile',
  myNamespaces: 'my-namespaces',
  chooseLastOpenNamespaceGame: 'choose-last-open-namespace-game',
} as const

export const namespaceMenus = {
  accessManagement: 'access-management',
  userGroup: 'user-group',
  userSettings: 'user-settings',
  usagestats: 'usagestats',
  targetPlatform: 'target-platform',
  integrations: 'integrations',
  auditLog: 'audit-log',
  notification: 'notification',
  games: 'games',
  labs: 'labs',
} as const

/** Differs from the hub's table of the same name in some segments. */
export const gameMenus = {
  dashboard: 'dashboard',
  version: 'version',
  crash: 'crash',
  crashreporter: 'crashreporter',
  issues: 'issues',
  settings: 'settings',
  download: 'download',
  playtest: 'playtest',
  graphicCard: 'graphic-card',
  matches: 'matches',
  userCrash: 'user-crash',
  userInsights: 'user-insights',
  troubledUsers: 'troubled-users',
  search: 'search',
  session: 'session',
  sessions: 'sessions',
  hitches: 'hitches',
} as const

const gamePage = `/admin/${mainMenus.games}/:gameId` as const
const versionPage = `${gamePage}/${gameMenus.version}/:versionId` as const
const buildPage = `${versionPage}/build/:buildId` as const

/** Pages below the backend's address, for `generatePath`, which escapes the ids: some come from players' machines. */
export const consolePath = {
  version: versionPage,
  crashesOfVersion: `${versionPage}/${gameMenus.crashreporter}`,
  crashesOfBuild: `${buildPage}/${gameMenus.crashreporter}`,
  sessionsOfBuild: `${buildPage}/${gameMenus.session}`,
  session: `${buildPage}/${gameMenus.session}/:sessionId`,
  crashesOfUser: `${gamePage}/${gameMenus.userCrash}/:userId`,
  integrations: `${gamePage}/${gameMenus.settings}/game-integration`,
  crashIssue: `${gamePage}/${gameMenus.crashreporter}/${gameMenus.issues}/:issueId`,
  sessionIssue: `${versionPage}/builds/:buildId/${gameMenus.sessions}/:sessionId/${gameMenus.issues}/:issueId`,
} as const

export const userInsightsDetailMenus = {
  overview: 'overview',
  sessions: 'sessions',
  crashes: 'crashes',
  issues: 'issues',
} as const

export const parentMenus = {
  health: 'health',
  account: 'account',
  settings: 'settings',
  downloads: 'downloads',
} as const

export const accountMenus = {
  userAccount: 'userAccount',
  userGroups: 'userGroups',
  userSettings: 'userSettings',
} as const

export const settingsMenus = {
  usageStats: 'usageStats',
  targetPlatform: 'targetPlatform',
  manageIntegrations: 'manageIntegrations',
  auditLogs: 'auditLogs',
  crashNotifications: 'crashNotifications',
  games: 'games',
  labs: 'labs',
} as const

export const integrationPageMenu = {
  tarvexIAM: 'tarvex-iam',
  jira: 'jira',
  google: 'google',
  azuresaml: 'azuresaml',
  okta: 'okta',
  solsten: 'solsten',
} as const

export const settingsPageMenu = {
  gameIntegration: 'game-integration',
  gameConfig: 'game-config',
  buildStatus: 'build-status',
  globalCrashConfigs: 'nimbrel-configs',
  apiKeyManagement: 'apikey-management',
  tarvexCloudIntegration: 'tarvexcloud-integration',
  dataRetention: 'data-retention',
  customSymbolServer: 'custom-symbol-server',
  hitchReporting: 'hitch-reporting',
} as const
