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
  // An install may have begun before this page. Whatever is told meanwhile is newer.
  deploys
    .ps5InstallerProgress()
    .then((percent) => isTold || set((percent ?? 0) / 100), reportTo('[devkits] / progress'))
  return () => stops.forEach((stop) => stop())
}

/** How much of a build has come to the devkit whose turn it is, from 0 to 1. Until the tool tells it, nothing. */
export const useArrived = () => useAtomValue(arrivedAtom)

export function useForgetArrived() {
  const set = useSetAtom(arrivedAtom)
  return () => set(0)
}
