import { expect, test } from 'vitest'

import { readText } from './editor-text.ts'

test.each([
  ['typed', 'one\n\n', 'one\n'],
  ['typed into rich text', 'one<br><br>', 'one\n'],
  ['dictated', 'one<div>two</div><div><br></div><div>three</div>', 'one\ntwo\n\nthree'],
  ['typed with a mention', 'Ask <span data-mention="@[Ann](1)">@Ann</span> ', 'Ask @[Ann](1) '],
])('a text that was %s keeps its line breaks', (_how, html, text) => {
  const editor = document.createElement('div')
  editor.innerHTML = html
  expect(readText(editor)).toBe(text)
})
