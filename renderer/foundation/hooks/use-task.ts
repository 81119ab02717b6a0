import { useState } from 'react'

import { LoadingBase, useLoading } from './loading.ts'

/** What a button does. Presses that come while it is still being done are dropped. */
export function useTask() {
  const [loading, setLoading] = useState(LoadingBase.make)
  const run = useLoading(loading, setLoading)
  return { isBusy: loading.isLoading, run: (task: () => Promise<unknown>) => void run(task) }
}
