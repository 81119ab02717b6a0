/**
 * Replaces the tools of the PS4's SDK:
 *
 *   node orbis.ts HOME ctrl pkg-install game.pkg 192.0.2.47
 *   node orbis.ts HOME run /t:192.0.2.47 /app CUSA00001
 *   node orbis.ts HOME pub-cmd img_info game.pkg
 *
 * HOME is the folder with the devkits in the network.
 */
import { nameOfHolder, openConsoleRun, runningGame, THIS_MEMBER } from './console.ts'
import type { SamplePlayStation } from './console.ts'
import { readPackageFile } from './package-file.ts'

const titlePrefix = 'CUSA'
const [home, tool, ...args] = process.argv.slice(2)
if (!home || !tool) throw new Error('Usage: orbis HOME TOOL …')
const [command = '', first = '', second = ''] = args

const run = await openConsoleRun({
  home,
  command: tool === 'run' ? 'run' : command,
  args: [tool, ...args],
  titlePrefix,
})
const listed = run.devkits.filter(({ isListed }) => isListed)

const describe = (host: 'Host' | 'HostName', devkit: SamplePlayStation): string[] => [
  `Default: ${devkit.isDefault ? 'True' : 'False'}`,
  `${host}: ${devkit.address}`,
  `Name: ${devkit.name || '<unknown>'}`,
  `MacAddress: ${devkit.macAddress}`,
  `PowerStatus: ${devkit.isOff ? 'POWER_STATUS_OFF' : 'POWER_STATUS_ON'}`,
  `ConnectionInfo: ${nameOfHolder(devkit) ?? ''}`,
]

const connectionOf = ({ holder }: SamplePlayStation): string => {
  if (holder === undefined) return 'CONNECTION_AVAILABLE'
  return holder === THIS_MEMBER ? 'CONNECTION_CONNECTED' : 'CONNECTION_IN_USE'
}

async function changeAll(changes: Partial<SamplePlayStation>): Promise<void> {
  for (const host of args.slice(1)) await run.change(run.find(host), changes)
}

async function listGames(): Promise<void> {
  const game = runningGame(run.find())
  if (!game) return
  await run.print([
    'AppId: 0x60000004',
    `TitleId: ${game.title.titleId}`,
    `Name: ${game.title.titleName}`,
    'State: APP_STATE_RUNNING',
    'Processes:',
    `  - PID: 0x${game.pid.toString(16)}`,
  ])
}

async function describePackage(): Promise<void> {
  const title =
    (await readPackageFile(first, titlePrefix)) ?? run.fail(`Format of the file is not valid. (${first})`)
  const lines = [
    `Content ID: ${title.contentId}`,
    `Title ID: ${title.titleId}`,
    `Title Name (default): ${title.titleName}`,
    `Application Version(APP_VER): ${title.version}`,
    'Master Version: 01.00',
  ]
  await run.say(lines.map((line) => `${line}\r\n`).join(''))
}

const commands: Record<string, () => Promise<unknown>> = {
  list: () => run.print(...listed.map((devkit) => describe('Host', devkit))),
  info: () =>
    run.print(
      [`Targets: ${listed.length}`],
      ...listed.map((devkit) => [
        ...describe('HostName', devkit),
        `ConnectionState: ${connectionOf(devkit)}`,
        `SdkVersion: ${devkit.sdkVersion}`,
      ]),
    ),
  add: () => changeAll({ isListed: true }),
  delete: () => changeAll({ isListed: false, isDefault: false }),
  default: () => run.setDefault(first),
  on: () => changeAll({ isOff: false }),
  connect: () => run.connect(first),
  'force-disconnect': () => changeAll({ holder: undefined }),
  'get-app-list': listGames,
  'pkg-list': () => run.listTitles(first || undefined),
  pkill: () => run.stopGame(),
  'pkg-install': () => run.install(second, first),
  'pkg-uninstall': () => run.uninstall(second, first),
}

if (tool === 'run') await run.play(command.replace('/t:', ''), second)
else if (tool === 'pub-cmd') await describePackage()
else await (commands[command] ?? (() => run.fail(`Unknown command ${command}.`)))()
