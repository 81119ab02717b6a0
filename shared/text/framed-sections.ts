const isDashLine = (line: string | undefined) => line !== undefined && /^-+$/.test(line.trim())

/**
 * Returns the titles of the sections in a tool's output, in lower case. A title is a line between two lines of dashes.
 * The section ends at the next line of dashes. Empty sections are left out.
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
