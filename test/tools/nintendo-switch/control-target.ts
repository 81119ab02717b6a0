/**
 * Replaces "ControlTarget", which comes with the vendor's SDK:
 *
 *   node control-target.ts HOME list-target --csv
 *   node control-target.ts HOME connect -t 10.20.0.31 --timeout 5 -v
 *
 * HOME is the folder with the devkits in the network.
 */
import { listPlugged, plug } from '../devkits/desk.ts'
import type { SampleDevkit } from '../devkits/desk.ts'
import { openRun } from '../devkits/tool-run.ts'

export interface SampleSwitchDevkit extends SampleDevkit {
  name: string
  serialNumber: string
  firmware: string
  isRegistered?: boolean
  isDefault?: boolean
  isAsleep?: boolean
  /** The machine that is connected to the devkit. */
  holder?: 'this machine' | 'another machine' | undefined
}

const [home, command, ...words] = process.argv.slice(2)
if (!home || !command) throw new Error('Usage: control-target HOME COMMAND …')

const run = await openRun(home, command, [command, ...words])
const devkits = await listPlugged<SampleSwitchDevkit>(home)

const print = (...lines: string[]) => run.say(lines.map((line) => `${line}\r\n`).join(''))

async function fail(...reasons: string[]): Promise<never> {
  const text = reasons.map((reason) => `[ERROR] ${reason}\r\n`).join('')
  // With "-v", the real tool writes its errors to the standard output.
  if (words.includes('-v')) await run.say(text)
  else run.complain(text)
  process.exit(1)
}

const STATUS = { 'this machine': 'Connected', 'another machine': 'ConnectedByOther' }
const toRow = ({ name, serialNumber, address, holder }: SampleSwitchDevkit) =>
  [name, 'EDEV', 'Ethernet', serialNumber, address, holder ? STATUS[holder] : 'Disconnected']
    .map((cell) => `"${cell}"`)
    .join(',')

const printTable = (listed: readonly SampleSwitchDevkit[]) =>
  print('"Name","Hardware","Connection","SerialNumber","IPAddress","Status"', ...listed.map(toRow))

async function findDevkit(): Promise<SampleSwitchDevkit> {
  const address = words[words.indexOf('-t') + 1]
  return devkits.find((devkit) => devkit.address === address) ?? fail(`Target ${address} was not found.`)
}

async function change(changes: Partial<SampleSwitchDevkit>): Promise<void> {
  await plug(home!, { ...(await findDevkit()), ...changes } as SampleDevkit)
  await print('[SUCCESS]')
}

async function connect(): Promise<void> {
  const { holder } = await findDevkit()
  if (holder === 'another machine' && !words.includes('--force')) {
    await fail('TargetIsConnectedByOtherException', 'The target is connected by another user.')
  }
  await change({ holder: 'this machine' })
}

async function setDefault(): Promise<void> {
  const chosen = await findDevkit()
  const others = devkits.filter((devkit) => devkit.isDefault && devkit.address !== chosen.address)
  await Promise.all(others.map((devkit) => plug(home!, { ...devkit, isDefault: false } as SampleDevkit)))
  await change({ isDefault: true })
}

async function install(): Promise<void> {
  const { address } = await findDevkit()
  const hasArrived = await run.install(address, words[2] ?? '', (percent) =>
    print(`${Math.round(percent * 20.48)} / 2048`),
  )
  if (!hasArrived) await fail(`Target ${address} has disconnected.`)
}

const commands: Record<string, () => Promise<void>> = {
  'detect-target': () => printTable(devkits),
  'list-target': () => printTable(devkits.filter(({ isRegistered }) => isRegistered)),
  'get-default': async () => {
    const chosen = devkits.filter(({ isDefault }) => isDefault)
    await (chosen.length === 0 ? print('There is no default target.') : printTable(chosen))
  },
  'set-default': setDefault,
  'check-alive': async () => print((await findDevkit()).isAsleep ? 'DeadTarget' : 'AliveTarget'),
  register: () => change({ isRegistered: true }),
  unregister: () => change({ isRegistered: false, isDefault: false }),
  connect,
  disconnect: () => change({ holder: undefined }),
  'firmware-version': async () => print(`NintendoSDK Firmware for ${(await findDevkit()).firmware}`),
  'install-application': install,
}
await (commands[command] ?? (() => fail(`Unknown command ${command}.`)))()
