export interface WrittenPage {
  html: string
  /** The closing fence is still missing. */
  isOpen: boolean
}

const OPENING = '```html'

/** The last HTML page in an answer, even one that is still being written. */
export function findNewestHtml(answer = ''): WrittenPage | null {
  const start = answer.lastIndexOf(OPENING)
  if (start === -1) return null
  const begin = answer.indexOf('\n', start) + 1
  if (begin === 0) return { html: '', isOpen: true }
  const end = answer.indexOf('\n```', begin)
  return { html: answer.slice(begin, end === -1 ? undefined : end), isOpen: end === -1 }
}
