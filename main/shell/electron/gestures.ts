import type { WebContents } from 'electron'

/** For how long browsers let a page open windows after a click. */
const GESTURE_MS = 5000
const GESTURES = new Set<string>(['mouseDown', 'mouseUp', 'rawKeyDown', 'keyDown', 'gestureTap'])

/** Returns whether the member has clicked or pressed a key in the page in the last few seconds. */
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
