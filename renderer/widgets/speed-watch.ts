/** What a benchmark can ask a page of the gallery about its own speed. */
interface SpeedWatch {
  /** How often a script has asked where something lies, which makes the browser lay out the page at once. */
  layoutReads: number
  /** When each frame was drawn. */
  framesMs: number[]
}

declare global {
  interface Window {
    speedWatch?: SpeedWatch
  }
}

const MEASURES: [prototype: object, names: string[]][] = [
  [
    Element.prototype,
    ['scrollWidth', 'scrollHeight', 'clientWidth', 'clientHeight', 'getBoundingClientRect'],
  ],
  [HTMLElement.prototype, ['offsetWidth', 'offsetHeight']],
]

export function startSpeedWatch(): void {
  if (window.speedWatch) return
  const watch: SpeedWatch = { layoutReads: 0, framesMs: [] }
  window.speedWatch = watch

  const counted = (read: (this: unknown) => unknown) =>
    function countedRead(this: unknown) {
      watch.layoutReads += 1
      return read.call(this)
    }
  for (const [prototype, names] of MEASURES) {
    for (const name of names) {
      const { get, value } = Object.getOwnPropertyDescriptor(prototype, name)!
      Object.defineProperty(prototype, name, get ? { get: counted(get) } : { value: counted(value) })
    }
  }

  const noteFrame = (timeMs: number) => {
    watch.framesMs.push(timeMs)
    requestAnimationFrame(noteFrame)
  }
  requestAnimationFrame(noteFrame)
}
