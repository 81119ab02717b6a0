/** Renders components and runs hooks in tests. Everything is unmounted when the test ends. */
import { act } from 'react'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

export { act }

export function render(node: ReactNode) {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  const rerender = (next: ReactNode) => act(() => root.render(next))
  const unmount = () => act(() => root.unmount())
  onTestFinished(() => {
    unmount()
    container.remove()
  })
  rerender(node)
  return { container, rerender, unmount }
}

/** `result.current` is what the hook returned last, and `result.count` how often its component has rendered. */
export function renderHook<Props, Result>(
  useHook: (props: Props) => Result,
  props: NoInfer<Props>,
  wrap: (node: ReactNode) => ReactNode = (node) => node,
) {
  const result = { current: undefined as Result, count: 0 }
  function Host({ hookProps }: { hookProps: Props }) {
    result.current = useHook(hookProps)
    result.count += 1
    return null
  }
  const { rerender, unmount } = render(wrap(<Host hookProps={props} />))
  return { result, unmount, rerender: (next: Props) => rerender(wrap(<Host hookProps={next} />)) }
}
