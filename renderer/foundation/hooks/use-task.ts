import { useState } from 'react'

import { LoadingBase, useLoading } from './loading.ts'

/**
 * What a button does. Presses that come while it is still being done are dropped. Where several buttons share it,
 * each gives its task a name, and `running` tells which of them works:
 *
 *   const { running, run } = useTask<'move' | 'clear'>()
 *   <Button isLoading={running === 'move'} onClick={() => run(move, 'move')} />
 */
export function useTask<Name extends string = never>() {
  const [loading, setLoading] = useState<LoadingBase & { name?: Name }>(LoadingBase.make)
  const run = useLoading(loading, setLoading)
  return {
    isBusy: loading.isLoading,
    running: loading.isLoading ? (loading.name ?? null) : null,
    run(task: () => Promise<unknown>, name?: Name): void {
      void run(() => {
        if (name) setLoading({ isLoading: true, name })
        return task()
      })
    },
  }
}
