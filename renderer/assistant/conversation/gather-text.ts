/** Collects pieces of text, and passes them on at most once per frame. */
export function gatherText(onText: (text: string) => void) {
  let waiting = ''
  let frame = 0
  function take(): string {
    cancelAnimationFrame(frame)
    frame = 0
    const text = waiting
    waiting = ''
    return text
  }
  function flush(): void {
    const text = take()
    if (text !== '') onText(text)
  }
  return {
    add(piece: string): void {
      waiting += piece
      frame ||= requestAnimationFrame(flush)
    },
    flush,
    drop: () => void take(),
  }
}
