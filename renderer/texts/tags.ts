/** A run of plain text, or a tag with what stands inside it. */
export type TextPart = string | TextTag
export type TextTag = { name: string; parts: TextPart[] }

/** Reads `<1>…</1>` and `<line/>`. It runs before values are filled in, so a value never becomes a tag. */
export function parseTags(text: string): TextPart[] {
  const root: TextTag = { name: '', parts: [] }
  const open = [root]
  for (const token of text.split(/(<\/?\w+\/?>)/)) {
    const inside = open.at(-1) ?? root
    if (token.startsWith('</')) {
      open.pop()
    } else if (/^<\w+\/?>$/.test(token)) {
      const tag: TextTag = { name: token.replace(/\W/g, ''), parts: [] }
      inside.parts.push(tag)
      if (!token.endsWith('/>')) open.push(tag)
    } else if (token !== '') {
      inside.parts.push(token)
    }
  }
  return root.parts
}
