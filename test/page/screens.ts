/** On the sample studio: the address, and what to press there first, one thing in the other. */
export type Screen = readonly [address: string, ...presses: string[]]

/**
 * Every page of the hub, and one of each kind that opens over a page. A new one gets a line; it is then tried by
 * keyboard, with a studio that is slow and then broken, and for leaks.
 */
export const screens: readonly Screen[] = [
  ['/games'],
  ['/games/{Comet}/channels/discover', 'Application Settings'],
  ['/games/{Comet}/channels/discover', 'Application Settings', 'Downloads'],
  ['/games/{Comet}/channels/discover', 'Application Settings', 'Smart Builds'],
  ['/games/{Comet}/channels/discover', 'Application Settings', 'AI Assistant'],
  ['/games/{Comet}/channels/discover', 'Notification'],
  ['/games/{Comet}/channels/discover', 'Help'],
  ['/games/{Comet}/channels/discover'],
  ['/games/{Comet}/channels/discover', 'Comet', 'ALL GAMES'],
  ['/games/{Comet}/channels/discover', 'AI Assistant'],
  ['/games/{Comet}/channels/discover', 'Launch Arguments'],
  ['/games/{Comet}/channels/discover', 'Create a Distribution Channel'],
  ['/games/{Comet}/channels/distribution/{Nightly}'],
  ['/games/{Comet}/channels/distribution/{Nightly}', 'Statistics'],
  ['/games/{Comet}/channels/distribution/{Nightly}', 'Actions'],
  ['/games/{Comet}/channels/distribution/{Nightly}', 'Download'],
  ['/games/{Comet}/channels/distribution/{Nightly}', 'Add track'],
  ['/games/{Comet}/channels/distribution/{Nightly}', 'Invite'],
  ['/games/{Comet}/channels/distribution/{Consoles and phones}'],
  ['/games/{Comet}/channels/distributionArchived/{Trade fair demo}'],
  ['/games/{Comet}/channels/playtest/{Friday playtest}'],
  ['/games/{Comet}/channels/playtest/{First flight}'],
  ['/games/{Comet}/access'],
  ['/games/{Comet}/versions'],
  ['/games/{Comet}/versions/{0.9.3}/build'],
  ['/games/{Comet}/versions/{0.9.3}/build', 'Manage'],
  ['/games/{Comet}/myBuilds'],
  ['/games/{Comet}/devices/xboxManager'],
  ['/games/{Comet}/devices/ps5Manager'],
  ['/games/{Comet}/devices/ps4Manager'],
  ['/games/{Comet}/devices/androidManager'],
  ['/games/{Comet}/devices/nintendoSwitchManager'],
  ['/games/{Harbor Lights}/crash/issue'],
  ['/games/{Harbor Lights}/crash/event'],
  ['/games/{Harbor Lights}/crash/issue/{Undo of a deleted}'],
  ['/games/{Harbor Lights}/crash/issue/{Undo of a deleted}', 'Log'],
  ['/games/{Harbor Lights}/hitches/list'],
  ['/games/{Harbor Lights}/hitches/aggregated'],
  ['/games/{Harbor Lights}/sessions'],
  ['/games/{Harbor Lights}/sessions/{Jonas Weller}'],
]

const nightly = '/games/{Comet}/channels/distribution/{Nightly}'
const devices = '/games/{Comet}/devices'
const crash = '/games/{Harbor Lights}/crash/issue/{Undo of a deleted}'
const discover = '/games/{Comet}/channels/discover'

/** All the other dialogs, menus and tabs. They are tried by keyboard only. */
export const furtherScreens: readonly Screen[] = [
  [discover, 'Application Settings', 'AI Assistant', 'Add MCP Server'],
  [discover, 'Application Settings', 'About'],
  [discover, 'Notification', 'Invitation'],
  [discover, 'northlight'],
  [discover, 'Join a namespace'],
  [discover, 'Comet'],
  [discover, 'Comet', 'New Game'],
  [discover, 'Ada Brandt'],
  [discover, 'Help', 'Set up your game'],
  [discover, 'Launch Arguments', 'Add new'],
  [discover, 'Launch Arguments', 'Edit'],
  [discover, 'Launch Arguments', 'Delete'],
  [nightly, 'Create playtest', 'Quick Playtest'],
  [nightly, 'Create playtest', 'Scheduled Playtest'],
  [nightly, 'Channel settings'],
  [nightly, 'Channel settings', 'Settings'],
  [nightly, 'Channel settings', 'Edit'],
  [nightly, 'Channel settings', 'Unsubscribe'],
  [nightly, 'Channel settings', 'Archive channel'],
  [nightly, 'subscriber(s)'],
  [nightly, 'subscriber(s)', 'Invite subscribers'],
  [nightly, 'Comet 0.9.3 hotfix'],
  [nightly, 'Actions', 'Track', 'Rename Track'],
  [nightly, 'Actions', 'Track', 'Change Head of Track'],
  [nightly, 'Actions', 'Track', 'Set Launch Arguments'],
  [nightly, 'Actions', 'Track', 'Track History'],
  [nightly, 'Actions', 'Track', 'Move Track'],
  [nightly, 'Actions', 'Track', 'Share This Track'],
  [nightly, 'Actions', 'Track', 'Copy Build to Track'],
  [nightly, 'Actions', 'Track', 'Delete Track'],
  [nightly, 'Actions', 'Track', 'Configure Auto Update'],
  [nightly, 'Actions', 'Build', 'Change Statuses'],
  ['/games/{Comet}/channels/playtest/{Friday playtest}', 'Actions', 'Track', 'Pre/Post Script'],
  ['/games/{Comet}/channels/playtest/{First flight}', 'Feedback'],
  ['/games/{Comet}/channels/playtest/{First flight}', 'Errors'],
  ['/games/{Comet}/access', 'Edit access'],
  ['/games/{Comet}/versions', 'Actions', 'Delete'],
  ['/games/{Comet}/versions/{0.9.3}/build', 'Manage', 'Edit'],
  ['/games/{Comet}/versions/{0.9.3}/build', 'Actions', 'Delete'],
  ['/games/{Comet}/versions/{0.9.3}/build', 'Actions', 'Share This Build'],
  [`${devices}/xboxManager`, 'Add New Devkit'],
  [`${devices}/xboxManager`, 'Actions', 'Edit Device'],
  [`${devices}/ps5Manager`, 'Add New Devkit'],
  [`${devices}/ps5Manager`, 'Register'],
  [`${devices}/ps5Manager`, '5 Device'],
  [`${devices}/ps5Manager`, 'Sound booth: Actions', 'Edit'],
  [`${devices}/ps5Manager`, 'Sound booth: Actions', 'Delete'],
  [`${devices}/ps4Manager`, 'Add New Devkit'],
  [`${devices}/nintendoSwitchManager`, 'Add New Devkit'],
  ['/games/{Harbor Lights}/crash/issue', 'Last 14 days'],
  [crash, '12'],
  [crash, 'General'],
  [crash, 'Hardware Information'],
  [crash, 'Modules'],
  [crash, 'Crash Context'],
  [crash, 'Flight Recorder'],
  [crash, 'Download'],
  [crash, 'Analyze'],
  ['/games/{Harbor Lights}/hitches/list', 'View Clip'],
  ['/games/{Harbor Lights}/sessions/{Jonas Weller}', 'Min FPS'],
]

/** What the hub shows to those who may do less. */
export const screensOfOthers: Readonly<Record<string, readonly Screen[]>> = {
  'Luis Ferreira': [[discover], [nightly], ['/games/{Comet}/myBuilds'], ['/games/{Comet}/versions']],
  'Petra Novak': [[discover], [nightly]],
  // In a studio of his own.
  'Ivo Brandl': [
    ['/games'],
    ['/games/{Tidewalker}/channels/discover'],
    ['/games/{Tidewalker}/channels/distribution/{Weekly}'],
  ],
}

const bench = '/games/{Comet}/channels/distribution/{Bench}'
const forDevkits = '/games/{Comet}/channels/distribution/{Devkits}'
const myBuilds = '/games/{Comet}/myBuilds'

/** For members who have the builds of both channels. */
export const installedScreens: readonly Screen[] = [
  [bench],
  [bench, 'More ways to play'],
  [bench, 'More ways to play', 'Play with my launch arguments'],
  [bench, 'Actions', 'Build', 'Rename Folder'],
  [forDevkits],
  [forDevkits, 'Deploy'],
  [forDevkits, 'Deploy', 'Test room, left'],
  ['/games/{Comet}/channels/distribution/{Xboxes}', 'Select Default Devkit'],
  ['/games/{Comet}/channels/distribution/{Phones}', 'Deploy'],
  [myBuilds],
  [myBuilds, 'Bench: More ways to play', 'Play with my launch arguments'],
  [myBuilds, 'Bench: Actions'],
  [myBuilds, 'Bench: Actions', 'Change Statuses'],
  [myBuilds, 'Bench: Actions', 'Rename Folder'],
  [myBuilds, 'Bench: Actions', 'Uninstall'],
]
