import { expect, test } from 'vitest'

import { fillTable, findDefaults } from './texts.ts'

const screen = `
  const title = t('a.title', { defaultValue: "Ada's builds" })
  const row = <b title={t('a.row', { defaultValue: 'Row' })}>{t('a.known', { defaultValue: 'Other' })}</b>
  t('a.row', { defaultValue: 'Line' })
  t(computed, { defaultValue: 'Unknown' })
  t('a.bare')
`
const table = `export const english = { 'a.bare': null, 'a.known': 'Known', 'a.row': null, 'a.title': null } as const`

test('moves the defaults of the screens into the open places of the table', () => {
  const result = fillTable(table, findDefaults('screen.tsx', screen))
  expect(result.source).toBe(table.replace(`'a.title': null`, `'a.title': "Ada's builds"`))
  expect(result.filled).toEqual(['a.title'])
  expect(result.ambiguous).toEqual(['a.row: "Row" or "Line"'])
  expect(result.openCount).toBe(2)
})
