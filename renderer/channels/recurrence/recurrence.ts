/** Rules for repeated events: the form, the description, and the format of the backend. */
export { RecurrenceForm } from './recurrence-form.tsx'
export { getRecurrenceText } from './recurrence-text.ts'
export { hasAnyTime, isOnce, onTheClock, readSchedule, writeSchedule } from './rule.ts'
export type { Recurrence } from './rule.ts'
