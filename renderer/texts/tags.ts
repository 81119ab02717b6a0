/** Plain text, or a tag with its content. */
export type TextPart = string | TextTag
export type TextTag = { name: string; parts: TextPart[] }

/** Parses `<1>…</1>` and `<line/>`. Call this before values are filled in, so that a value can't add tags. */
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
