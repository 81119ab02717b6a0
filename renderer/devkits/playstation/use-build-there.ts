import type { Console } from './console.ts'
import { findAddressToAsk } from './console.ts'
import { findDefault } from './devkits.ts'
import { findBuild } from './titles.ts'

/** How the build of a folder stands on the default devkit. */
export function useBuildThere(console: Console, folder: string) {
  const devkits = console.useDevkits()
  const devkit = findDefault(devkits)
  const titles = console.useTitles(findAddressToAsk(devkit))
  const game = console.usePackage(folder)
  const there = findBuild(game.data, titles.data)
  return { devkits, devkit, titles, game, there, isRunning: there.isInstalled && there.processId !== null }
}
