import { afterEach, expect, test } from 'vitest'

import { inOwnStore } from '../../foundation/testing/own-store.tsx'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { useInsufficientStorageTrack } from './update-states.ts'

afterEach(() => localStorage.clear())

test('tracks without enough space stay locked after a reload, until the member acts', () => {
  const lock = { availableDiskSpace: [] }
  const { result } = renderHook(useInsufficientStorageTrack, null, inOwnStore())
  act(() => void result.current.setState((current) => ({ ...current, t1: lock, t2: lock })))

  const reloaded = renderHook(useInsufficientStorageTrack, null, inOwnStore()).result
  expect(['t1', 't2', 't3'].map(reloaded.current.checkIsLocked)).toEqual([true, true, false])
  act(() => void reloaded.current.clearByTrackId('t1'))
  expect(['t1', 't2'].map(reloaded.current.checkIsLocked)).toEqual([false, true])
  act(() => reloaded.current.clearAllUpdateError())
  expect(reloaded.current.checkIsLocked('t2')).toBe(false)
})
