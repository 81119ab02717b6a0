/**
 * Follows the builds that run on devkits until they end, even when their card is no longer shown. Other screens need
 * to know which builds are in use.
 */
import { atom, useAtomValue, useSetAtom } from 'jotai'
import { useEffect } from 'react'

import { useConsoleState } from '../../foundation/state/state.ts'
import type { Console } from './console.ts'
import { useBuildThere } from './use-build-there.ts'

interface RunningBuild {
  console: Console
  buildId: string
  folder: string
  /** The address of the devkit on which the build runs. */
  address: string
}

const runningAtom = atom<readonly RunningBuild[]>([])

const without = (builds: readonly RunningBuild[], buildId: string) =>
  builds.filter((build) => build.buildId !== buildId)

/** Cards use this to report a running build. */
export function useNoteRunning(isRunning: boolean, build: RunningBuild): void {
  const { console, buildId, folder, address } = build
  const setBuilds = useSetAtom(runningAtom)
  useEffect(() => {
    if (isRunning) setBuilds((builds) => [...without(builds, buildId), { console, buildId, folder, address }])
  }, [isRunning, console, buildId, folder, address, setBuilds])
}

export const RunningBuilds = () =>
  useAtomValue(runningAtom).map((build) => <RunningBuild key={build.buildId} {...build} />)

function RunningBuild({ console, buildId, folder, address }: RunningBuild) {
  const { isRunning } = useBuildThere(console, folder, ({ list }) =>
    list?.find((devkit) => devkit.address === address),
  )
  const { updateConsoleState } = useConsoleState()
  const setBuilds = useSetAtom(runningAtom)
  useEffect(() => {
    updateConsoleState({ buildId, isRunning })
    if (!isRunning) setBuilds((builds) => without(builds, buildId))
  }, [buildId, isRunning, updateConsoleState, setBuilds])
  return null
}
