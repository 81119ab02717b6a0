/**
 * Replaces the tools of the PS5's SDK:
 *
 *   node prospero.ts HOME ctrl package install game.pkg /target:192.0.2.40
 *   node prospero.ts HOME run /target:192.0.2.40 /app PPSA00001
 *   node prospero.ts HOME pub-cmd img_info game.pkg
 *
 * HOME is the folder with the devkits in the network.
 */
import { nameOfHolder, openConsoleRun, runningGame } from './console.ts'
import type { SamplePlayStation } from './console.ts'
import { readPackageFile } from './package-file.ts'

const titlePrefix = 'PPSA'
const BAR_SIGNS = 51

const [home, tool, ...args] = process.argv.slice(2)
if (!home || !tool) throw new Error('Usage: prospero HOME TOOL …')
const target = args.find((arg) => arg.startsWith('/target:'))?.replace('/target:', '')
const [topic = '', verb = '', ...words] = args.filter((arg) => !/^\/(target:|force$)/.test(arg))
const [first = ''] = words

const run = await openConsoleRun({
  home,
  command: tool === 'ctrl' ? `${topic} ${verb}` : tool,
  args: [tool, ...args],
  titlePrefix,
})
const listed = run.devkits.filter(({ isListed }) => isListed)

const describe = (devkit: SamplePlayStation): string[] => [
  `HostName: ${devkit.address}`,
  `Default: ${devkit.isDefault ? 'true' : 'false'}`,
  `DevkitName: '${devkit.name}'`,
]

const describeState = (devkit: SamplePlayStation): string[] => [
  `Availability: ${devkit.holder ? 'AVAILABILITY_INUSE' : 'AVAILABILITY_AVAILABLE'}`,
  `ConnectionState: ${devkit.holder ? 'CONNECTION_STATE_OWNER_HOST_TOOL' : 'CONNECTION_STATE_NONE'}`,
  `CurrentOwner: ${nameOfHolder(devkit) ?? "''"}`,
  `DisplayPowerState: ${devkit.isOff ? 'DISPLAY_POWER_STATE_OFF' : 'DISPLAY_POWER_STATE_ON'}`,
]

const change = (changes: Partial<SamplePlayStation>) => run.change(run.find(target), changes)

async function describeTarget(): Promise<void> {
  const devkit = run.find(target)
  const { macAddress, sdkVersion } = devkit
  await run.print([...describe(devkit), `GameLanMacAddress: ${macAddress}`, `SdkVersion: ${sdkVersion}`])
}

async function addTargets(): Promise<void> {
  for (const host of words) await run.change(run.find(host), { isListed: true })
}

async function listGames(): Promise<void> {
  const game = runningGame(run.find(target))
  if (!game) return
  const { titleId, titleName } = game.title
  const process = `  - PID: 0x${game.pid.toString(16)}`
  await run.print(['Id: 0x00000010', `TitleId: ${titleId}`, `Name: ${titleName}`, 'Processes:', process])
}

/** Shows the progress as a bar of "=", below a scale from 0% to 100%. */
async function install(): Promise<void> {
  run.complain(`0%${'='.repeat(BAR_SIGNS)}100%\r\n`)
  let drawn = 0
  await run.install(target ?? '', first, async (percent) => {
    const signs = Math.round((percent / 100) * BAR_SIGNS)
    run.complain('='.repeat(signs - drawn))
    drawn = signs
  })
}

async function describePackage(file: string): Promise<void> {
  const title =
    (await readPackageFile(file, titlePrefix)) ?? run.fail(`Format of the file is not valid. (${file})`)
  const lines = [
    `Content ID: ${title.contentId}`,
    `Title ID: ${title.titleId}`,
    `Title Name: ${title.titleName}`,
    `Content Version: ${title.version}`,
  ]
  await run.say(lines.map((line) => `${line}\r\n`).join(''))
}

const commands: Record<string, () => Promise<unknown>> = {
  'target list': () =>
    run.print(
      ...listed.map((devkit) => [
        ...describe(devkit),
        `MacAddress: ${devkit.macAddress}`,
        ...describeState(devkit),
      ]),
    ),
  'target info': describeTarget,
  'target find': () => run.print(...run.devkits.map((devkit) => [`Host: ${devkit.address}`])),
  'target add': addTargets,
  'target delete': () => change({ isListed: false, isDefault: false }),
  'target set-default': () => run.setDefault(first),
  'target connect': () => run.connect(target, args.includes('/force')),
  'target disconnect': () => change({ holder: undefined }),
  'power on': () => change({ isOff: false }),
  'power off': () => change({ isOff: true }),
  'application list': listGames,
  'application kill': () => run.stopGame(target),
  'package list': () => run.listTitles(target),
  'package install': install,
  'package uninstall': () => run.uninstall(target, first),
}

if (tool === 'run') await run.play(target ?? '', args[2] ?? '')
else if (tool === 'pub-cmd') await describePackage(verb)
else await (commands[`${topic} ${verb}`] ?? (() => run.fail(`Unknown command ${topic} ${verb}.`)))()
