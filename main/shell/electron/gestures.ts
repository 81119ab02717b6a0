import type { WebContents } from 'electron'

/** As long as browsers let a page act for a click. */
const GESTURE_MS = 5000
const GESTURES = new Set<string>(['mouseDown', 'mouseUp', 'rawKeyDown', 'keyDown', 'gestureTap'])

/** Tells whether the member has just clicked or pressed a key in the page. */
export function watchGestures(
  contents: Pick<WebContents, 'on'>,
  now = () => performance.now(),
): () => boolean {
  let lastMs = -Infinity
  contents.on('input-event', (_event, { type }) => {
    if (GESTURES.has(type)) lastMs = now()
  })
  return () => now() - lastMs < GESTURE_MS
}
