import { BaseAppEvent } from '../../shared/core/events.ts'

/** Besides a full disk, this covers a member's used-up disk quota. */
export function isFullDisk(error: unknown): boolean {
  const { code } = error as NodeJS.ErrnoException
  return code === 'ENOSPC' || code === 'EDQUOT'
}

/** Emits the path of every file that couldn't be written because the disk was full. */
export const noRoomEvents = new BaseAppEvent<{ noRoom: string }>()
