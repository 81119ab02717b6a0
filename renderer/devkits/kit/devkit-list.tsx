/** The list of devkits in a tab of the Devices page. */
import type { ReactNode } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import {
  FailedState,
  LoadingState,
  Note,
  SectionHead,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { DeviceCards, WaitingDeviceCard } from './device-card.tsx'
import { findFailureWords } from './failure-words.ts'
import type { PollState } from './poll.ts'

interface Listing<Devkit> extends Pick<PollState<unknown>, 'failure'> {
  /** Undefined until the tools have listed them once. */
  list: readonly Devkit[] | undefined
  refresh(): Promise<unknown>
}

interface ListedProps<Devkit> {
  devkits: Listing<Devkit>
  /** Shown until the devkits are listed. */
  waiting?: ReactNode
  children(list: readonly Devkit[]): ReactNode
}

/** Shows the devkits, or why they could not be listed. */
export function Listed<Devkit>({ devkits, waiting = <LoadingState />, children }: ListedProps<Devkit>) {
  const { list, failure, refresh } = devkits
  const { isBusy, run } = useTask()
  if (list) return children(list)
  if (!failure || isBusy) return waiting
  return (
    <FailedState
      title="Unable to procure device list"
      message={findFailureWords(failure)}
      onRefresh={() => run(refresh)}
    />
  )
}

/** Shown above the last known list if a later listing has failed. */
export const OutOfDate = ({ list, failure }: Pick<Listing<unknown>, 'list' | 'failure'>) =>
  list && failure && <Note type="warning">The list is out of date: {findFailureWords(failure)}</Note>

interface DevkitListProps<Devkit> extends Omit<ListedProps<Devkit>, 'waiting'> {
  title: ReactNode
  right?: ReactNode
  /** Shown under the dots until the devkits are listed. */
  loading?: string
}

/** As high as the cards that will replace it, so that nothing below moves. */
const WaitingCard = ({ children }: { children: ReactNode }) => (
  <DeviceCards>
    <WaitingDeviceCard>
      <ThreeDotsLoading />
      {children}
    </WaitingDeviceCard>
  </DeviceCards>
)

/** `children` returns the cards. */
export const DevkitList = <Devkit,>({
  title,
  right,
  loading,
  devkits,
  children,
}: DevkitListProps<Devkit>) => (
  <>
    <SectionHead note={<OutOfDate {...devkits} />} right={right}>
      {title}
    </SectionHead>
    <Listed devkits={devkits} waiting={<WaitingCard>{loading}</WaitingCard>}>
      {(list) => <DeviceCards>{children(list)}</DeviceCards>}
    </Listed>
  </>
)
