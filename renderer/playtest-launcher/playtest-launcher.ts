/**
 * Plays the builds of a playtest with the scripts of their track. The playtest's page passes `overrideFor` to its
 * cards and renders `dialog`:
 *
 *   const { overrideFor, dialog } = usePlaytestLauncher()
 *   <InstallationView track={track} actionOverride={isInProgress ? overrideFor(track) : undefined} … />
 */
export { usePlaytestLauncher } from './use-playtest-launcher.tsx'
