/** The common part of the stand-ins for the PS4's and the PS5's tools. */
import { isRunning } from '../../../main/processes/process-facts.ts'
import { setTimeout } from 'node:timers/promises'

import { listPlugged, plug } from '../devkits/desk.ts'
import type { SampleDevkit } from '../devkits/desk.ts'
import { openRun } from '../devkits/tool-run.ts'
import type { FakeToolRun } from '../devkits/tool-run.ts'
import { readPackageFile } from './package-file.ts'
import type { SampleTitle } from './package-file.ts'

export interface SamplePlayStation extends SampleDevkit {
  name: string
  macAddress: string
  sdkVersion: string
  /** The devkit is in this machine's list. */
  isListed?: boolean
  isDefault?: boolean
  isOff?: boolean
  /** The user who is connected: the member at this machine, or a "user@machine". */
  holder?: string | undefined
  titles?: SampleTitle[]
  /** The running game, with the process id of the run tool. The tool runs as long as its game. */
  game?: { pid: number; title: SampleTitle } | undefined
}

export const THIS_MEMBER = 'this member'

/** The hub's page reads the member's name from the same variables. */
export const SAMPLE_MEMBER = { USERNAME: 'ada', COMPUTERNAME: 'STUDIO-12' }
const { USERNAME, COMPUTERNAME, USERDOMAIN } = process.env
const member = `${USERNAME ?? SAMPLE_MEMBER.USERNAME}@${COMPUTERNAME || USERDOMAIN || SAMPLE_MEMBER.COMPUTERNAME}`
export const nameOfHolder = ({ holder }: SamplePlayStation): string | undefined =>
  holder === THIS_MEMBER ? member : holder

export interface ConsoleRun extends FakeToolRun {
  devkits: readonly SamplePlayStation[]
  /** Returns the default devkit if there is no address. Ends the run if the devkit does not exist. */
  find(address?: string): SamplePlayStation
  change(devkit: SamplePlayStation, changes: Partial<SamplePlayStation>): Promise<void>
  setDefault(address: string): Promise<void>
  connect(address: string | undefined, byForce?: boolean): Promise<void>
  listTitles(address: string | undefined): Promise<void>
  stopGame(address?: string): Promise<void>
  install(address: string, file: string, tell?: (percent: number) => Promise<void>): Promise<boolean>
  uninstall(address: string | undefined, titleId: string): Promise<void>
  /** Runs until the game is stopped on the devkit or the hub has ended. */
  play(address: string, titleId: string): Promise<void>
  /** Each block is a list of lines. */
  print(...blocks: string[][]): Promise<void>
  fail(reason: string, code?: number): never
}

export const runningGame = ({ game }: SamplePlayStation) => (game && isRunning(game.pid) ? game : null)

export interface ConsoleTool {
  home: string
  /** The name that a test uses in its orders. */
  command: string
  args: readonly string[]
  titlePrefix: string
}

export async function openConsoleRun({ home, command, args, titlePrefix }: ConsoleTool): Promise<ConsoleRun> {
  const run = await openRun(home, command, args)
  const listDevkits = () => listPlugged<SamplePlayStation>(home)
  const devkits = await listDevkits()

  const print = (...blocks: string[][]) =>
    run.say(blocks.map((lines) => `- ${lines.join('\r\n  ')}\r\n`).join(''))
  function fail(reason: string, code = 1): never {
    run.complain(`[Error] ${reason}\r\n`)
    process.exit(code)
  }
  const find = (address?: string) =>
    devkits.find((devkit) => (address === undefined ? devkit.isDefault : devkit.address === address)) ??
    fail(`Could not connect to the target ${address ?? '(default)'}.`)
  /** Ends the run if the devkit is off or in use by another machine. */
  function findUsable(address?: string, { code = 1, byForce = false } = {}): SamplePlayStation {
    const devkit = find(address)
    const { holder = THIS_MEMBER } = devkit
    if (devkit.isOff) fail(`The target ${devkit.address} is powered off.`, code)
    if (holder !== THIS_MEMBER && !byForce) fail(`The target ${devkit.address} is in use by ${holder}.`, code)
    return devkit
  }
  const change = (devkit: SamplePlayStation, changes: Partial<SamplePlayStation>) =>
    plug(home, { ...devkit, ...changes } as SampleDevkit)

  return {
    ...run,
    devkits,
    print,
    fail,
    find,
    change,
    async setDefault(address) {
      const chosen = find(address)
      for (const devkit of devkits) await change(devkit, { isDefault: devkit === chosen })
    },
    async connect(address, byForce = false) {
      await change(findUsable(address, { code: 2, byForce }), { holder: THIS_MEMBER })
    },
    listTitles: (address) =>
      print(
        ...(findUsable(address).titles ?? []).map(({ titleId, titleName, version, contentId }) => [
          `TitleId: ${titleId}`,
          `TitleName: ${titleName}`,
          `Version: ${version}`,
          `ContentId: ${contentId}`,
        ]),
      ),
    async stopGame(address) {
      const devkit = findUsable(address)
      if (!runningGame(devkit)) fail('There is no such process.')
      await change(devkit, { game: undefined })
    },
    async install(address, file, tell) {
      const { holder } = findUsable(address)
      const current = async () => (await listDevkits()).find((devkit) => devkit.address === address)
      const lose = () => fail(`The connection to ${address} was lost.`)
      const hasArrived = await run.install(address, file, async (percent) => {
        if ((await current())?.holder !== holder) lose()
        await tell?.(percent)
      })
      const devkit = await current()
      if (!hasArrived || !devkit) return lose()
      const title = await readPackageFile(file, titlePrefix)
      if (title) await change(devkit, { titles: [...(devkit.titles ?? []), title] })
      return true
    },
    async uninstall(address, titleId) {
      const devkit = findUsable(address)
      const { titles = [], packages = [] } = devkit
      const removed = titles.filter((title) => title.titleId === titleId)
      if (removed.length === 0) fail(`${titleId} is not installed.`)
      await change(devkit, {
        titles: titles.filter((title) => !removed.includes(title)),
        packages: packages.filter((file) => !removed.some((title) => title.file === file)),
      })
    },
    async play(address, titleId) {
      const devkit = findUsable(address, { code: 246 })
      if (runningGame(devkit)) fail(`The target ${address} is in use.`, 246)
      const title =
        devkit.titles?.find((other) => other.titleId === titleId) ??
        fail(`0x80020002: ${titleId} is not installed.`, 241)
      await change(devkit, { game: { pid: process.pid, title } })
      await run.say(`[Notice] Launched ${title.titleName} on ${address}\r\n`)
      const hub = process.ppid
      const isRunning = async () => (await listDevkits()).some(({ game }) => game?.pid === process.pid)
      while (process.ppid === hub && (await isRunning())) await setTimeout(50)
      fail('The process was terminated.', 244)
    },
  }
}
