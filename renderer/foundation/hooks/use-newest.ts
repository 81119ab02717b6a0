import { useLayoutEffect, useRef, useState } from 'react'

/** For work that outlives a render, and asks at each moment for what holds then. The getter stays the same. */
export function useNewest<Value>(value: Value): () => Value {
  const newest = useRef(value)
  useLayoutEffect(() => void (newest.current = value))
  const [get] = useState(() => () => newest.current)
  return get
}
