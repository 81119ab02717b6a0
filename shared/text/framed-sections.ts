const isDashLine = (line: string | undefined) => line !== undefined && /^-+$/.test(line.trim())

/**
 * The lower-cased titles of the sections of a tool's output. A title stands between two lines of dashes;
 * its section ends at the next line of dashes and counts only when something is written in it.
 */
export function extractTextBetweenDashes(text: string): string[] {
  const lines = text.split(/\r?\n/)
  const titles: string[] = []
  let top = 0
  while (top < lines.length - 3) {
    const bodyStart = top + 3
    const isTitle = isDashLine(lines[top]) && isDashLine(lines[top + 2]) && !isDashLine(lines[bodyStart])
    if (!isTitle) {
      top += 1
      continue
    }
    const nextDashes = lines.findIndex((line, at) => at >= bodyStart && isDashLine(line))
    const sectionEnd = nextDashes === -1 ? lines.length : nextDashes + 1
    if (lines.slice(bodyStart, sectionEnd).some((line) => line.trim() !== '')) {
      titles.push(lines[top + 1]!.trim().toLowerCase())
    }
    if (nextDashes === -1) break
    top = nextDashes
  }
  return titles
}
