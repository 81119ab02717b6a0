import { useState } from 'react'

import { useNotify } from '../../foundation/overlay/overlay.ts'
import { ForceConnectDialog } from '../kit/force-connect-dialog.tsx'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'

interface ConnectingOptions {
  onConnected?(address: string): void
  /** Also tries to connect without force while the member is asked, since the devkit may be free by now. */
  triesMeanwhile?: boolean
}

/** Connects devkits, and asks before one is taken from another member. The component has to render `question`. */
export function useConnectingConsoles(
  { connect }: Pick<ConsoleDevkits, 'connect'>,
  { onConnected, triesMeanwhile = false }: ConnectingOptions = {},
) {
  const notify = useNotify()
  const [taken, setTaken] = useState<string | null>(null)

  async function run(address: string, { byForce = false, isQuiet = false } = {}): Promise<void> {
    const isConnected = await connect(address, byForce)
    if (isConnected) {
      // The devkit has become free while the question was open.
      setTaken((asked) => (asked === address ? null : asked))
      onConnected?.(address)
    } else if (isConnected === false && !isQuiet) notify.warn(`${address} could not be connected`)
  }
  function start({ address, holder }: ConsoleDevkit): void {
    if (holder !== null) setTaken(address)
    if (holder === null || triesMeanwhile) void run(address, { isQuiet: holder !== null })
  }
  function force(address: string): void {
    setTaken(null)
    void run(address, { byForce: true })
  }
  const question = taken !== null && (
    <ForceConnectDialog address={taken} onConnect={() => force(taken)} onClose={() => setTaken(null)} />
  )
  return { start, force, question }
}
