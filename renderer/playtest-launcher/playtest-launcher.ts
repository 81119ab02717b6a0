/**
 * Plays builds of a playtest with the scripts of their track. The page of a playtest gives its cards the override, and
 * has the dialog somewhere:
 *
 *   const { overrideFor, dialog } = usePlaytestLauncher()
 *   <InstallationView track={track} actionOverride={isInProgress ? overrideFor(track) : undefined} … />
 */
export { usePlaytestLauncher } from './use-playtest-launcher.tsx'
