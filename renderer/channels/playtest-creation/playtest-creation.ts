/** A playtest channel is made out of a distribution channel: now, or by a schedule. */
export { CreatePlaytestDialog } from './create-playtest-dialog.tsx'
export { CreateScheduledPlaytestDialog } from './create-scheduled-playtest-dialog.tsx'
