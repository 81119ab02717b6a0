import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { lookedFor } from './tools.ts'

test.each([
  ['are there', async () => right(null), { phase: 'ready' }],
  ['lack a part', async () => left({ hasSDK: true }), { phase: 'missing', missing: { hasSDK: true } }],
  ['cannot be asked for', async () => Promise.reject(new Error('gone')), { phase: 'missing', missing: null }],
])('the page learns about tools that %s', async (_, check, found) => {
  const { result } = renderHook(lookedFor<unknown>(check), undefined)
  expect(result.current).toEqual({ phase: 'asking' })
  await act(async () => {})
  expect(result.current).toEqual(found)
})
