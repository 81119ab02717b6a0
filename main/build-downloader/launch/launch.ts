/** Starts games, and finds out when they end. */
export { followEarlierGame, followGame } from './follow-session.ts'
export { findMacEntryPoint, removeUnpackedBundle } from './mac-bundles.ts'
export type { MacBuild, RunMacTool } from './mac-bundles.ts'
export { makeRememberedGames } from './running-games.ts'
export { SpawnController } from './spawn-controller.ts'
