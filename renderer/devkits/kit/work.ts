import { atom, useStore, useAtomValue } from 'jotai'
import { useCallback } from 'react'

interface Work<Kind> {
  address: string
  kind: Kind
}

export interface DevkitWork<Kind> {
  isDoing(address: string, kind: Kind): boolean
  /** The addresses of the devkits for which this work is running. */
  addressesOf(kind: Kind): string[]
  /** Returns null, without running the task, if the same work is already running. */
  run<Outcome>(address: string, kind: Kind, task: () => Promise<Outcome>): Promise<Outcome | null>
}

/**
 * Tracks the work on each devkit, so that all screens show it and nothing is started twice:
 *
 *   const usePS5Work = devkitWork<'connecting' | 'removing'>()
 *
 *   const { isDoing, run } = usePS5Work()
 *   await run(host, 'removing', () => PS5Proxy.target.delete(host))
 */
export function devkitWork<Kind extends string>(): () => DevkitWork<Kind> {
  const workAtom = atom<readonly Work<Kind>[]>([])

  return function useDevkitWork() {
    const store = useStore()
    const work = useAtomValue(workAtom)
    const isDoing = (address: string, kind: Kind) => work.some(isFor(address, kind))
    const addressesOf = (kind: Kind) => work.filter((own) => own.kind === kind).map(({ address }) => address)
    const run = useCallback<DevkitWork<Kind>['run']>(
      async (address, kind, task) => {
        if (store.get(workAtom).some(isFor(address, kind))) return null
        const own = { address, kind }
        store.set(workAtom, (current) => [...current, own])
        try {
          return await task()
        } finally {
          store.set(workAtom, (current) => current.filter((other) => other !== own))
        }
      },
      [store],
    )
    return { isDoing, addressesOf, run }
  }
}

const isFor =
  <Kind>(address: string, kind: Kind) =>
  (work: Work<Kind>) =>
    work.address === address && work.kind === kind
