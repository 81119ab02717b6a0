/** Whatever repeats by the calendar: the form for it, its words, and the lines in which the backend keeps it. */
export { RecurrenceForm } from './recurrence-form.tsx'
export { getRecurrenceText } from './recurrence-text.ts'
export { hasAnyTime, isOnce, onTheClock, readSchedule, writeSchedule } from './rule.ts'
export type { Recurrence } from './rule.ts'
