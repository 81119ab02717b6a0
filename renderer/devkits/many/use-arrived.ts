import { atom, useAtomValue, useSetAtom } from 'jotai'

import { reportTo } from '../../foundation/logging/page-logger.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'

const { deploys, installer } = PS5Proxy

const arrivedAtom = atom(0)
arrivedAtom.onMount = (set) => {
  let isTold = false
  const take = (arrived: number) => {
    isTold = true
    set(arrived)
  }
  const stops = [
    installer.onMessage(({ body }) => body.type === 'install-progress' && take(body.progress / 100)),
    installer.onInstallingCommandChanged(() => take(0)),
  ]
  // An install may have started before this page loaded. Progress that is published during this request is newer than
  // the answer.
  deploys
    .ps5InstallerProgress()
    .then((percent) => isTold || set((percent ?? 0) / 100), reportTo('[devkits] / progress'))
  return () => stops.forEach((stop) => stop())
}

/** The progress of the running install, from 0 to 1. It is 0 until the tool reports it. */
export const useArrived = () => useAtomValue(arrivedAtom)

export function useForgetArrived() {
  const set = useSetAtom(arrivedAtom)
  return () => set(0)
}
