/**
 * Replaces the tools of the Xbox's GDK:
 *
 *   node game-dk.ts HOME xbapp /X 10.20.0.51 install Comet.xvc
 *   node game-dk.ts HOME xbconnect /Q 10.20.0.51
 *   node game-dk.ts HOME xbDiagInfo /X 10.20.0.51
 *
 * HOME is the folder with the devkits in the network.
 */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { listPlugged, plug } from '../devkits/desk.ts'
import type { SampleDevkit } from '../devkits/desk.ts'
import { openRun } from '../devkits/tool-run.ts'

export interface SampleXboxApp {
  name: string
  version: string
  isRunning?: boolean
}

export interface SampleXbox extends SampleDevkit {
  name: string
  /** Set if another record describes the same console under its system address. */
  systemAddress?: string
  /** The address for the games on the console. */
  titleAddress: string
  osVersion: string
  consoleType: 'ScarlettDevkit' | 'XboxOneXDevkit'
  isDefault?: boolean
  apps?: SampleXboxApp[]
}

const [home, tool, ...args] = process.argv.slice(2)
if (!home || !tool) throw new Error('Usage: game-dk HOME TOOL …')
const [option = '', address = '', verb = '', word = ''] = args

const run = await openRun(home, tool === 'xbapp' ? verb : tool, [tool, ...args])
const listDevkits = () => listPlugged<SampleXbox>(home)
const devkits = await listDevkits()

const print = (...lines: string[]) => run.say(lines.map((line) => `${line}\r\n`).join(''))

async function fail(reason: string): Promise<never> {
  await print(reason)
  process.exit(1)
}

const GONE = 'The specified network name is no longer available.'
const DONE = 'The operation completed successfully.'

const findDevkit = async () => devkits.find((devkit) => devkit.address === address) ?? fail(GONE)
const change = (devkit: SampleXbox, changes: Partial<SampleXbox>) =>
  plug(home, { ...devkit, ...changes } as SampleDevkit)

const PUBLISHER = '8wekyb3d8bbwe'
const fullNameOf = ({ name, version }: SampleXboxApp) => `${name}_${version}_x64__${PUBLISHER}`
const aumidOf = ({ name }: SampleXboxApp) => `${name}_${PUBLISHER}!Game`

const describeConnection = ({ name, address: host, systemAddress = host, titleAddress }: SampleXbox) => [
  `HOST: ${name}@${host}`,
  `SYSTEM: ${name}@${systemAddress}`,
  `TITLE: ${name}@${titleAddress}`,
]

async function connect(): Promise<void> {
  const preferred = devkits.find(({ isDefault }) => isDefault)
  if (option === '/Q') return print(...describeConnection(await findDevkit()))
  if (option === '/B') return print(preferred?.address ?? (await fail('There is no default console.')))
  if (option === '') {
    return print(
      ...describeConnection(preferred ?? (await fail('Failed to connect to the specified devkit.'))),
    )
  }
  const chosen = await findDevkit()
  for (const devkit of devkits) await change(devkit, { isDefault: devkit === chosen })
  await print(`Default console set to ${address}.`)
}

async function describeConsole(): Promise<void> {
  const { osVersion, consoleType } = await findDevkit()
  await print(`OSVersion: ${osVersion}`, 'FriendlyRecoveryEdition: June 2026', `ConsoleType: ${consoleType}`)
}

/** Reads the manifest of the build. The tool runs in the build's folder. */
async function readBuild(file: string): Promise<SampleXboxApp> {
  const manifest = await readFile('appxmanifest.xml', 'utf8').catch(() => '')
  const [, name = path.parse(file).name, version = '1.0.0.0'] =
    /<Identity Name="(.+?)".* Version="(.+?)"/.exec(manifest) ?? []
  return { name, version }
}

async function install(): Promise<void> {
  const { apps = [] } = await findDevkit()
  const build = await readBuild(word)
  const others = apps.filter(({ name }) => name !== build.name)
  const installed = apps.find(({ name }) => name === build.name)
  if (installed && installed.version.localeCompare(build.version, 'en', { numeric: true }) > 0) {
    await fail(
      'The package could not be installed because a higher version of this package is already installed.',
    )
  }
  await print(`Registered for streaming: ${fullNameOf(build)}`)
  const hasArrived = await run.install(address, path.resolve(word), (percent) =>
    // A game can start long before its package is complete.
    print(`Launch ${Math.min(100, percent * 2)}% Package ${percent}%`),
  )
  const devkit = (await listDevkits()).find((other) => other.address === address)
  if (!hasArrived || !devkit) return fail(`Streaming failed for ${address}.`)
  await change(devkit, { apps: [...others, build] })
  await print('', DONE)
}

async function list(): Promise<void> {
  const { apps = [] } = await findDevkit()
  const entries = apps.flatMap((app) => [fullNameOf(app), `    ${aumidOf(app)}`, ''])
  await print('Registered Applications by Package Full Name:', '', ...entries, DONE)
}

async function query(): Promise<void> {
  const app = (await findDevkit()).apps?.find((other) => aumidOf(other) === word)
  await print(`Package execution state: ${app?.isRunning ? '1 (running)' : '0 (unknown)'}`, DONE)
}

/** If `intoNew` returns null, the app is removed. */
async function changeApp(intoNew: (app: SampleXboxApp) => SampleXboxApp | null): Promise<void> {
  const devkit = await findDevkit()
  const { apps = [] } = devkit
  if (!apps.some((app) => fullNameOf(app) === word)) {
    await fail('The application parameter is missing or invalid.')
  }
  const changed = apps.map((app) => (fullNameOf(app) === word ? intoNew(app) : app))
  await change(devkit, { apps: changed.filter((app) => app !== null) })
  await print(DONE)
}

const commands: Record<string, () => Promise<void>> = {
  list,
  query,
  install,
  uninstall: () => changeApp(() => null),
  terminate: () => changeApp((app) => ({ ...app, isRunning: false })),
}

if (tool === 'xbconnect') await connect()
else if (tool === 'xbDiagInfo') await describeConsole()
else await (commands[verb] ?? (() => fail(`Unknown command ${verb}.`)))()
