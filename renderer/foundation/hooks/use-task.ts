import { useState } from 'react'

import { LoadingBase, useLoading } from './loading.ts'

/**
 * Runs a button's task and ignores further clicks until it has ended. When several buttons share the hook, each one
 * names its task, and `running` is the name of the current one:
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
