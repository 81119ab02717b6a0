/** Creates playtests from a distribution channel, at once or by a schedule. */
export { CreatePlaytestDialog } from './create-playtest-dialog.tsx'
export { CreateScheduledPlaytestDialog } from './create-scheduled-playtest-dialog.tsx'
