import { readFileSync } from 'node:fs'

import { given } from './content.ts'
import type { Content } from './content.ts'

let known: Content | undefined

/**
 * A sample of the videos that games record: ten seconds of a harbour at night, in which the picture freezes for a
 * moment.
 */
export function clip(): Content {
  known ??= given(readFileSync(new URL('./clip.webm', import.meta.url)))
  return known
}
