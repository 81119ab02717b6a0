import { readFileSync } from 'node:fs'

import { given } from './content.ts'
import type { Content } from './content.ts'

let known: Content | undefined

/**
 * A recording as a game makes it of itself: ten seconds of a harbour at night, in which the picture freezes for a
 * moment.
 */
export function clip(): Content {
  known ??= given(readFileSync(new URL('./clip.webm', import.meta.url)))
  return known
}
