/**
 * Moves the English defaults that screens pass to `t` into the text table, for keys that have no text there.
 * With `--check` it changes nothing and fails when there is something to move.
 */
import { glob, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { format } from 'oxfmt'
import { parseSync } from 'vite'

const page = path.join(import.meta.dirname, '../renderer')
const tableFile = path.join(page, 'texts/english.ts')

type Node = { type: string; start: number; end: number; [field: string]: unknown }
type TextDefault = { key: string; text: string }
type OpenKey = { start: number; end: number }

function isNode(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && 'type' in value
}

function nodesIn(value: unknown): Node[] {
  if (Array.isArray(value)) return value.flatMap(nodesIn)
  if (!isNode(value)) return []
  return [value, ...Object.values(value).flatMap(nodesIn)]
}

function parse(file: string, source: string): Node[] {
  const { program, errors } = parseSync(file, source)
  if (errors.length > 0) throw new Error(`${file}: ${errors[0]?.message}`)
  return nodesIn(program)
}

function literalText(node: unknown): string | undefined {
  if (!isNode(node)) return undefined
  if (node.type === 'Literal' && typeof node.value === 'string') return node.value
  return undefined
}

function propertyName(property: Node): string | undefined {
  const key = property.key
  return isNode(key) && key.type === 'Identifier' ? String(key.name) : literalText(key)
}

/** The defaults of all `t('key', { defaultValue: 'text' })` in a source. */
export function findDefaults(file: string, source: string): TextDefault[] {
  return parse(file, source).flatMap((call) => {
    if (call.type !== 'CallExpression' || !isNode(call.callee) || call.callee.name !== 't') return []
    const [keyNode, options] = call.arguments as unknown[]
    const property = nodesIn(options).find((node) => propertyName(node) === 'defaultValue')
    const key = literalText(keyNode)
    const text = literalText(property?.value)
    return key === undefined || text === undefined ? [] : [{ key, text }]
  })
}

/** Where the table still has `null`, by key. */
export function findOpenKeys(tableSource: string): Map<string, OpenKey> {
  const open = new Map<string, OpenKey>()
  for (const node of parse(tableFile, tableSource)) {
    const { value } = node
    if (node.type !== 'Property' || !isNode(value) || value.value !== null) continue
    open.set(propertyName(node) ?? '', { start: value.start, end: value.end })
  }
  return open
}

/** Puts the defaults into the table's source. Keys with two different defaults stay open and are reported. */
export function fillTable(tableSource: string, defaults: TextDefault[]) {
  const openKeys = findOpenKeys(tableSource)
  const texts = Map.groupBy(defaults, ({ key }) => key)
  const filled: string[] = []
  const ambiguous: string[] = []
  let source = tableSource
  for (const [key, { start, end }] of [...openKeys].reverse()) {
    const choices = new Set(texts.get(key)?.map(({ text }) => text))
    const [text] = choices
    if (text === undefined) continue
    if (choices.size > 1) {
      ambiguous.push(`${key}: ${[...choices].map((choice) => JSON.stringify(choice)).join(' or ')}`)
      continue
    }
    filled.push(key)
    source = source.slice(0, start) + JSON.stringify(text) + source.slice(end)
  }
  return { source, filled, ambiguous, openCount: openKeys.size - filled.length }
}

async function readDefaults(): Promise<TextDefault[]> {
  const defaults: TextDefault[] = []
  for await (const name of glob('**/*.{ts,tsx}', { cwd: page })) {
    if (/\.(test|d)\.tsx?$/.test(name)) continue
    const file = path.join(page, name)
    defaults.push(...findDefaults(file, await readFile(file, 'utf8')))
  }
  return defaults
}

async function main(): Promise<void> {
  const isCheck = process.argv.includes('--check')
  const result = fillTable(await readFile(tableFile, 'utf8'), await readDefaults())
  for (const line of result.ambiguous) console.error(`Two defaults for ${line}`)
  console.log(
    `${result.filled.length} texts ${isCheck ? 'to move' : 'moved'}, ${result.openCount} keys without one`,
  )
  if (result.ambiguous.length > 0 || (isCheck && result.filled.length > 0)) process.exitCode = 1
  if (isCheck || result.filled.length === 0) return
  const options = JSON.parse(await readFile(path.join(page, '../.oxfmtrc.json'), 'utf8'))
  const { code } = await format(tableFile, result.source, options)
  await writeFile(tableFile, code)
}

if (import.meta.main) await main()
