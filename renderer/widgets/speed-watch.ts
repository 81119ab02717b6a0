/** Measurements that a benchmark reads from a gallery page. */
interface SpeedWatch {
  /** How often a script has read an element's position or size, which forces a layout. */
  layoutReads: number
  /** The time of each rendered frame. */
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
