/**
 * Marks the newest of several overlapping tasks. No task waits and none is refused: each one calls `isValid` before it
 * publishes its result, and drops the result when a newer task has started.
 */
export interface Lockable {
  lock: symbol | null
}

const make = (): Lockable => ({ lock: null })

const isLocked = (lockable: Lockable): boolean => lockable.lock !== null

function generateInvalidateableKey() {
  const CURRENT_LOCK = Symbol('lock')
  return { CURRENT_LOCK, match: (key: unknown): boolean => key === CURRENT_LOCK }
}

async function withOptimisticLock<T>(
  lockable: Lockable,
  task: (holder: { isValid: () => boolean }) => Promise<T>,
  onChange?: () => void,
): Promise<T> {
  const { CURRENT_LOCK, match } = generateInvalidateableKey()
  const setLock = (lock: symbol | null) => {
    lockable.lock = lock
    onChange?.()
  }
  const isValid = () => match(lockable.lock)
  setLock(CURRENT_LOCK)
  try {
    return await task({ isValid })
  } finally {
    if (isValid()) setLock(null)
  }
}

export const Lockable = { make, isLocked, generateInvalidateableKey, withOptimisticLock }
