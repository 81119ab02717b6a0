import { atom, useAtomValue, useSetAtom } from 'jotai'

import { PS5Proxy } from '../../foundation/proxies/proxies.ts'

const { installer } = PS5Proxy

const arrivedAtom = atom(0)
arrivedAtom.onMount = (set) => {
  const stops = [
    installer.onMessage(({ body }) => body.type === 'install-progress' && set(body.progress / 100)),
    installer.onInstallingCommandChanged(() => set(0)),
  ]
  return () => stops.forEach((stop) => stop())
}

/** How much of a build has come to the devkit whose turn it is, from 0 to 1. Until the tool tells it, nothing. */
export const useArrived = () => useAtomValue(arrivedAtom)

export function useForgetArrived() {
  const set = useSetAtom(arrivedAtom)
  return () => set(0)
}
