import { useEffect } from 'react'

import type { HeldBuild } from '../../shared/installers/held-builds.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { heldBuildsProxy } from '../foundation/proxies/proxies.ts'

function describe({ folder, programs }: HeldBuild): string {
  const [name = folder] = folder.split(/[\\/]/).filter(Boolean).slice(-1)
  return programs.length > 0
    ? `“${name}” is still in use, so some of its files could not be removed. Close ${programs.join(', ')}, and Kelvo Hub will remove them.`
    : `Some files of “${name}” cannot be removed yet. Close the programs that may be using them, and Kelvo Hub will remove them.`
}

/** Tells the member why an uninstalled build still takes up space. */
export function useHeldBuilds(): void {
  const notify = useNotify()
  useEffect(() => heldBuildsProxy.held((build) => notify.warn(describe(build))), [notify])
}
