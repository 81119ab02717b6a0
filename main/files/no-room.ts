import { BaseAppEvent } from '../../shared/core/events.ts'

/** A member's share of a disk can be full, too. */
export function isFullDisk(error: unknown): boolean {
  const { code } = error as NodeJS.ErrnoException
  return code === 'ENOSPC' || code === 'EDQUOT'
}

/** Tells each file for which there was no room, whoever has written it. */
export const noRoomEvents = new BaseAppEvent<{ noRoom: string }>()
