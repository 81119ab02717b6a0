export interface LoadingBase {
  isLoading: boolean
}

const make = (): LoadingBase => ({ isLoading: false })

export const LoadingBase = { make }

const isPromise = (value: unknown): value is Promise<unknown> => value instanceof Promise

/** Runs one task at a time. Returns null without running the task while another one is running. */
export function withImperativeLoading<T>(
  loading: LoadingBase,
  task: () => T,
  onChange?: () => void,
): T | null {
  if (loading.isLoading) return null
  const setLoading = (isLoading: boolean) => {
    loading.isLoading = isLoading
    onChange?.()
  }
  const end = () => setLoading(false)
  setLoading(true)
  try {
    const outcome = task()
    if (isPromise(outcome)) void outcome.then(end, end)
    else end()
    return outcome
  } catch (error) {
    end()
    throw error
  }
}

/** The same for a component's own loading state. Does nothing while a task is running. */
export function useLoading(loading: LoadingBase, setLoading: (loading: LoadingBase) => void) {
  return async (task: () => Promise<unknown>): Promise<void> => {
    if (loading.isLoading) return
    setLoading({ isLoading: true })
    try {
      await task()
    } finally {
      setLoading({ isLoading: false })
    }
  }
}
