/** State primitives and hooks that know no screen. */
export { memoize } from '../../../shared/core/cache.ts'
export { useAIAssistantUIState, useCorelibState, useRecordAtom } from './atoms.ts'
export { ChangeEventEmitter, EventfulPrimitive } from './eventful-primitive.ts'
export type { ChangeEvents } from './eventful-primitive.ts'
export { Keygen, useKeygen, usePropsGuard } from './keygen.ts'
export { LoadingBase, useLoading, withImperativeLoading } from './loading.ts'
export { Lockable } from './lockable.ts'
export { ProviderStack } from './provider-stack.tsx'
export {
  useResizeAndScrollObserverOnElement,
  useResizeAndScrollObserverOnElementRef,
  useWindowSize,
} from './screen-measures.ts'
export type { ObservedElement } from './screen-measures.ts'
export { SerialTasks } from './serial-tasks.ts'
export { SizeSynchronizer } from './size-synchronizer.ts'
export type { Accumulator } from './size-synchronizer.ts'
export {
  CacheEmpty,
  useDebounceState,
  useDidUpdate,
  useRecordState,
  useTransformableCache,
  useUniqueSymbolGen,
} from './state-hooks.ts'
export { useAtomLocalStorage, useLocalStorage } from './storage.ts'
