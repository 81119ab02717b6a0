const callbacks = new Set<() => void>()

const tellAll = () => callbacks.forEach((callback) => callback())

/** All callbacks share one listener on the window. Returns a function that unsubscribes. */
export function subscribeToResize(callback: () => void): () => void {
  if (callbacks.size === 0) window.addEventListener('resize', tellAll)
  callbacks.add(callback)
  return () => {
    callbacks.delete(callback)
    if (callbacks.size === 0) window.removeEventListener('resize', tellAll)
  }
}
