export const DEFAULT_DEBOUNCE_DELAY = 700

/**
 * Calls `run` with the latest arguments, once no call has come for `delayMs`. Each returned function has its own
 * timer.
 */
export function debounce<Args extends unknown[]>(
  run: (...args: Args) => unknown,
  delayMs = DEFAULT_DEBOUNCE_DELAY,
): (...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args) => {
    clearTimeout(timer)
    timer = setTimeout(() => run(...args), delayMs)
  }
}
