import { findAddressToAsk } from './console.ts'
import type { Console } from './console.ts'
import { findDefaultConsole } from './devkits.ts'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'
import { findBuild } from './titles.ts'

/** Chooses the devkit that a card is about. */
export type ChooseDevkit = (devkits: Pick<ConsoleDevkits, 'list'>) => ConsoleDevkit | undefined

/** Returns the state of a folder's build on the default devkit, or on another one. */
export function useBuildThere(console: Console, folder: string, choose: ChooseDevkit = findDefaultConsole) {
  const devkits = console.useDevkits()
  const devkit = choose(devkits)
  const titles = console.useTitles(findAddressToAsk(devkit))
  const game = console.usePackage(folder)
  const there = findBuild(game.data, titles.data)
  const isRunning = there.isInstalled === true && there.processId !== null
  return { devkits, devkit, titles, game, there, isRunning }
}
