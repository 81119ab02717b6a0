import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { ForceConnectDialog } from '../kit/force-connect-dialog.tsx'
import { getNintendoSwitchErrorMessage, isTaken } from './devkits.ts'
import type { SwitchDevkits } from './devkits.ts'

/**
 * Connects devkits. If somebody else uses the devkit, the attempt fails, and the member is asked whether to take it.
 * The component has to render `question`.
 */
export function useConnectingSwitches(
  { connect, list }: SwitchDevkits,
  { onConnected }: { onConnected?(address: string): void } = {},
) {
  const notify = useNotify()
  const [taken, setTaken] = useState<{ address: string; isAsked: boolean } | null>(null)

  async function start(address: string, byForce = false): Promise<void> {
    const told = await connect(address, byForce)
    if (!told) return
    if (!isLeft(told)) {
      setTaken((other) => (other?.address === address ? null : other))
      onConnected?.(address)
    } else if (isTaken(told.left)) setTaken({ address, isAsked: true })
    else notify.warn(getNintendoSwitchErrorMessage(told.left))
  }
  const devkit = list?.find(({ address }) => address === taken?.address)
  const question = taken?.isAsked && (
    <ForceConnectDialog
      address={taken.address}
      isBusy={devkit?.connection === 'connecting'}
      onConnect={() => void start(taken.address, true)}
      onClose={() => setTaken({ ...taken, isAsked: false })}
    />
  )
  return {
    start,
    question,
    /** The address of the devkit that somebody else uses. */
    taken: taken?.address,
  }
}
