export interface WrittenPage {
  html: string
  /** Its end has not come yet. */
  isOpen: boolean
}

const OPENING = '```html'

/** The last page that stands in an answer, also in one that is still being written. */
export function findNewestHtml(answer = ''): WrittenPage | null {
  const start = answer.lastIndexOf(OPENING)
  if (start === -1) return null
  const begin = answer.indexOf('\n', start) + 1
  if (begin === 0) return { html: '', isOpen: true }
  const end = answer.indexOf('\n```', begin)
  return { html: answer.slice(begin, end === -1 ? undefined : end), isOpen: end === -1 }
}
