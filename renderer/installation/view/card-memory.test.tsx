import { afterEach, expect, test } from 'vitest'

import { inOwnStore } from '../../foundation/testing/own-store.tsx'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { useBuildTagCollapse, useSmartBuildSavedState } from './card-memory.ts'

afterEach(() => localStorage.clear())

test.each([
  [null, true],
  ['false', false],
  ['{', true],
])('with the stored text %s, tags show their names: %s', (stored, isShown) => {
  if (stored) localStorage.setItem('build-tag-collapse-key', stored)
  const { result } = renderHook(useBuildTagCollapse, null, inOwnStore())
  expect(result.current.isBuildTagCollapse).toBe(isShown)
  act(() => result.current.onSetBuildTagCollapse(!isShown))
  expect([result.current.isBuildTagCollapse, localStorage.getItem('build-tag-collapse-key')]).toEqual([
    !isShown,
    String(!isShown),
  ])
})

test('the figures of a smart build are kept until they are removed', () => {
  const { result } = renderHook(useSmartBuildSavedState, null, inOwnStore())
  const state = { downloadSize: 1, downloadSpeeds: [], buildSize: 2, stagingStartTime: 3, stagingEndTime: 4 }
  act(() => result.current.updateState({ id: 'c1', state }))
  expect(result.current.state?.get('c1')).toBe(state)
  act(() => result.current.removeState('c1'))
  expect(result.current.state?.size).toBe(0)
})
