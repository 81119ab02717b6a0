import { useEffect, useEffectEvent } from 'react'

interface FileDrag {
  /** Again and again, as long as files are over the element. */
  onOver(): void
  onLeave(): void
  /** The first of them. */
  onDrop(file: File): void
}

const holdsFiles = (data: DataTransfer | null) => data?.types.includes('Files') ?? false

/** Follows files from the desktop that are dragged over an element. None are, as long as there is no element. */
export function useFileDrag(element: HTMLElement | null, { onOver, onLeave, onDrop }: FileDrag): void {
  const over = useEffectEvent(onOver)
  const leave = useEffectEvent(onLeave)
  const drop = useEffectEvent(onDrop)

  useEffect(() => {
    if (!element) return
    const stopper = new AbortController()
    const { signal } = stopper
    // Each element inside tells of its own entering and leaving, the next one's entering first.
    let entered = 0
    function count(next: number) {
      const hasLeft = entered > 0 && next === 0
      entered = next
      if (hasLeft) leave()
    }
    const listen = (name: 'dragenter' | 'dragleave' | 'dragover' | 'drop', act: (event: DragEvent) => void) =>
      element.addEventListener(
        name,
        (event) => {
          // The browser would open the file in place of the hub.
          event.preventDefault()
          act(event)
        },
        { signal },
      )
    listen('dragenter', () => count(entered + 1))
    listen('dragleave', () => count(entered - 1))
    listen('dragover', ({ dataTransfer }) => {
      if (holdsFiles(dataTransfer)) over()
    })
    listen('drop', ({ dataTransfer }) => {
      const file = holdsFiles(dataTransfer) && dataTransfer?.files[0]
      if (file) drop(file)
    })
    // What is dropped, or let go of, does not leave by itself.
    for (const name of ['drop', 'mouseup']) document.addEventListener(name, () => count(0), { signal })
    return () => {
      stopper.abort()
      leave()
    }
  }, [element])
}
