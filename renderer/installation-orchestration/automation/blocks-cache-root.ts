/** The blocks cache of this machine: its address, which is stored, and its state. */
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { decodeJson, nullable, record, text } from '../../../shared/core/codec.ts'
import { isRight, rightOrNull } from '../../../shared/core/result.ts'
import { provided } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { downloadManagerProxy, stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { checkBlocksCache, makeBlocksCache } from './blocks-cache.ts'
import type { AddressCheck } from './blocks-cache.ts'

export const LocalBlocksCacheConfigCodec = record({ address: nullable(text) }, 'LocalBlocksCacheConfig')

const key = ['local-blocks-cache-config']

async function loadAddress(): Promise<string | null> {
  const stored = rightOrNull(await stateManagerRendererProxy.loadPersistentNamedState({ key }))
  return decodeJson(LocalBlocksCacheConfigCodec, stored ?? '')?.address || null
}

async function saveAddress(address: string | null): Promise<boolean> {
  const data = JSON.stringify({ address })
  return isRight(await stateManagerRendererProxy.savePersistentNamedStateAsync({ key, data }))
}

const tellDownloader = (address: string | null): void =>
  void downloadManagerProxy
    .setLocalBlocksCache(address === null ? [] : [address])
    .catch(reportTo('[LocalBlocksCache] / use'))

function useBlocksCache() {
  const [cache] = useState(() => makeBlocksCache({ tellDownloader }))
  const isChosen = useRef(false)
  useEffect(() => {
    // The downloader may still use the cache of the previous member.
    tellDownloader(null)
    let isOver = false
    const begin = (stored: string | null) => isChosen.current || isOver || cache.setAddress(stored)
    loadAddress().then(begin, reportTo('[LocalBlocksCache] / load'))
    return () => {
      isOver = true
      cache.stop()
    }
  }, [cache])

  /** An empty address means none. Resolves to false if the address could not be stored. */
  const setCurrentAddress = useCallback(
    (entered: string | null): Promise<boolean> => {
      isChosen.current = true
      cache.setAddress(entered || null)
      return saveAddress(entered || null)
    },
    [cache],
  )
  return { ...useSyncExternalStore(cache.subscribe, cache.getState), setCurrentAddress }
}

export type LocalBlocksCacheManager = ReturnType<typeof useBlocksCache>

export const [LocalBlocksCacheRoot, useClosestLocalBlocksCacheManager] =
  provided<LocalBlocksCacheManager | null>(useBlocksCache, null)

/** Checks an address before it is saved. Only the last of several checks counts. */
export function useLocalBlocksCacheVerifier() {
  const [verification, setVerification] = useState<AddressCheck>(null)
  const newest = useRef(0)
  /** Discards the result, and any check that is still running. */
  const forget = useCallback(() => {
    newest.current++
    setVerification(null)
  }, [])
  /** Resolves to true if the address can be saved. */
  const verify = useCallback(async (address: string): Promise<boolean> => {
    const question = ++newest.current
    setVerification({ t: 'verifying' })
    const result = await checkBlocksCache(address, systemClock)
    if (question !== newest.current) return false
    setVerification({ t: 'done', result })
    return isRight(result)
  }, [])
  useEffect(
    () => () => {
      newest.current++
    },
    [],
  )
  return { verification, verify, forget }
}
