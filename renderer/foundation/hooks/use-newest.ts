import { useLayoutEffect, useRef, useState } from 'react'

/** Returns a getter for the latest value, for async work that outlives a render. The getter itself never changes. */
export function useNewest<Value>(value: Value): () => Value {
  const newest = useRef(value)
  useLayoutEffect(() => void (newest.current = value))
  const [get] = useState(() => () => newest.current)
  return get
}
