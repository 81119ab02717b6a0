import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'

import { find, findAll, render } from '../../widgets/testing.tsx'
import { MarkdownContent } from './answer.tsx'
import { cutBlocks, listBlocks, NO_BLOCKS } from './blocks.ts'
import { UserMessage } from './question.tsx'

const rows = (count: number) => Array.from({ length: count }, (_, at) => `| b${at} | ${at} |\n`).join('')
const table = `| Build | Crashes |\n| --- | ---: |\n${rows(45)}`

test.each([
  ['paragraphs', 'One\ntwo\n\nthree\n---\n\n> four\nfive\n# Six\n'],
  ['lists', '- a\n- b\n\n  1. c\n\n     d\n- e\n\nf\n1. g\n'],
  ['code blocks', 'So:\n```cpp\nint a;\n\n# b\n```\nand\n~~~\n```\n~~~\n'],
  ['tables', `${table}\n${table}Then\n\n| c |\n- d\n`],
  ['references', 'See [a] and [^1].\n\n[a]: https://example.com\n\n[^1]: b\n'],
])('%s are split into the same blocks, however many letters arrive at a time', (_what, text) => {
  const whole = listBlocks(cutBlocks(text))
  for (const length of [1, 2, 7, 40]) {
    let known = NO_BLOCKS
    for (let end = length; end < text.length + length; end += length)
      known = cutBlocks(text.slice(0, end), known)
    expect(listBlocks(known)).toEqual(whole)
  }
})

test('a long log with a bracket in each line is checked for references quickly', () => {
  const text = '[a\n'.repeat(200_000)
  expect(listBlocks({ ...NO_BLOCKS, text })).toEqual([text])
})

const draw = (text: string) =>
  render(
    <MemoryRouter>
      <MarkdownContent text={text} />
    </MemoryRouter>,
  )

test("code that the highlighter can't parse is shown as plain text", () => {
  const code = '${'.repeat(20_000)
  draw(`\`\`\`bash\n${code}\n\`\`\``)
  expect(find('code').textContent).toContain(code)
})

test.each(['> ', '- ', '1. '])(
  'very deep nesting is flattened, so that the answer can be drawn: %j',
  (sign) => {
    const { container } = draw(`a\n${sign.repeat(5000)}b\n\n${sign.repeat(3)}c`)
    expect(container.textContent).toMatch(/^a\s.{9999,}b/)
    expect(findAll('ul, ol, blockquote')).toHaveLength(3)
  },
)

test('a long table, which is drawn in parts, is still one table', () => {
  draw(table)
  expect([findAll('table'), findAll('thead'), findAll('tbody tr')].map(({ length }) => length)).toEqual([
    1, 1, 45,
  ])
  expect(find('tbody tr:last-child td', '44').style.textAlign).toBe('right')
})

test('text and footnotes below a table stay outside it', () => {
  draw(`${table}\nThat is all.[^1]\n\n[^1]: Until today.`)
  expect(findAll('tbody tr')).toHaveLength(45)
  expect(findAll('table p')).toEqual([])
  expect(find('section li').textContent).toContain('Until today.')
})

test.each([
  ['a | b\n---', 0, 'a | b'],
  ['| a | b |\n| - |\n| c |', 0, '| a | b | | - | | c |'],
  ['| a\\|b |\n|-|', 1, 'a|b'],
])('the text %j contains this many tables: %i', (text, count, seen) => {
  const { container } = draw(text)
  expect(findAll('table')).toHaveLength(count)
  expect(container.textContent.replace(/\s+/g, ' ')).toBe(seen)
})

test.each([
  ['kelvo-hub://games/g/crash/issue/i?versionId=v&eventId=e', '/games/g/crash/issue/i?versionId=v&eventId=e'],
  ['/games', '/games'],
  ['/games/g/versions/v/build?buildId=b&play=true', '/games/g/versions/v/build?buildId=b'],
  ['/games/g/channels/distribution/c?%70lay=true&download=true', '/games/g/channels/distribution/c'],
])('a link in an answer opens a page of the hub, but never starts a build: %s', (address, expected) => {
  draw(`[this one](${address})`)
  expect(find('a', 'this one').getAttribute('href')).toBe(expected)
})

test.each(['/games/..//foreign.example/x', 'kelvo-hub://games/../opening-link', '/games/%2e%2e/settings'])(
  'a link that escapes from the games with ".." is plain text: %s',
  (address) => {
    const { container } = draw(`[this one](${address})`)
    expect(container.textContent).toBe('this one')
    expect(findAll('a')).toEqual([])
  },
)

const long = 'a'.repeat(41)
test.each([
  ['see ```js\nx\n``` and', 'see <pre>js\nx\n</pre> and'],
  ['see ```js @[Ann](1)', 'see ```js <span>@Ann</span>'],
  ['![a ``` b](1) c ```', '<span>!a ``` b</span> c ```'],
  [`$[${long}](1)`, `<span data-tip="${long}">$${'a'.repeat(37)}...</span>`],
])('a question is shown as the member wrote it: %j', (text, html) => {
  const { container } = render(<UserMessage text={text} />)
  const plain = container.firstElementChild!.innerHTML.replace(/ (class|data-for)="[^"]*"| data-tip=""/g, '')
  expect(plain).toBe(html)
})
