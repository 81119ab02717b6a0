import { useEffect, useEffectEvent } from 'react'

interface FileDrag {
  /** Called repeatedly while files are over the element. */
  onOver(): void
  onLeave(): void
  /** Gets only the first file of a drop. */
  onDrop(file: File): void
}

const holdsFiles = (data: DataTransfer | null) => data?.types.includes('Files') ?? false

/** Follows files that are dragged from the desktop over an element. Does nothing while the element is null. */
export function useFileDrag(element: HTMLElement | null, { onOver, onLeave, onDrop }: FileDrag): void {
  const over = useEffectEvent(onOver)
  const leave = useEffectEvent(onLeave)
  const drop = useEffectEvent(onDrop)

  useEffect(() => {
    if (!element) return
    const stopper = new AbortController()
    const { signal } = stopper
    // Every child fires its own dragenter and dragleave, and the next child's dragenter comes first. So we count.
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
          // Otherwise the browser would open the file in place of the hub.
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
    // No dragleave follows after a drop or after the mouse button is released.
    for (const name of ['drop', 'mouseup']) document.addEventListener(name, () => count(0), { signal })
    return () => {
      stopper.abort()
      leave()
    }
  }, [element])
}
