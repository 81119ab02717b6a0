import type { ReactNode } from 'react'

import { FailedState, LoadingState, Note, SectionHead } from '../../widgets/screen/screen.ts'
import { DeviceCards } from '../kit/device-card.tsx'
import { findFailureWords } from '../kit/failure-words.ts'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'

interface DevkitListProps {
  title: ReactNode
  right?: ReactNode
  devkits: ConsoleDevkits
  /** The cards. */
  children(list: readonly ConsoleDevkit[]): ReactNode
}

/** What a console's tab of the Devices page shows of this machine. */
export function DevkitList({ title, right, devkits, children }: DevkitListProps) {
  const { list, failure, refresh } = devkits
  return (
    <>
      <SectionHead
        note={
          list && failure && <Note type="warning">The list is out of date: {findFailureWords(failure)}</Note>
        }
        right={right}
      >
        {title}
      </SectionHead>
      {list ? (
        <DeviceCards>{children(list)}</DeviceCards>
      ) : failure ? (
        <FailedState
          title="Unable to procure device list"
          message={findFailureWords(failure)}
          onRefresh={() => void refresh()}
        />
      ) : (
        <LoadingState />
      )}
    </>
  )
}
