import { readFileSync } from 'node:fs'

import { given } from './content.ts'
import type { Content } from './content.ts'

let known: Content | undefined

/** Ten seconds of a harbour at night in which the picture stands still for a moment: what a game films of itself. */
export function clip(): Content {
  known ??= given(readFileSync(new URL('./clip.webm', import.meta.url)))
  return known
}
