/** Nearly every list of the studio is asked for a stretch of time. */
const THIRTY_DAYS_MS = 2_592_000_000

export const windowProperties = {
  start_time: {
    type: 'string',
    description: 'Start date ISO string (default: 30 days ago; max 3 months from end_time)',
  },
  end_time: { type: 'string', description: 'End date ISO string (default: now)' },
}

/** Models leave the times out, though they are asked for them. */
export const inWindow = (input: Record<string, unknown>, now: Date) => ({
  startTime: input['start_time'] || new Date(now.getTime() - THIRTY_DAYS_MS).toISOString(),
  endTime: input['end_time'] || now.toISOString(),
})
