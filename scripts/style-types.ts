/**
 * Writes the class names of every `x.module.css` into a declaration beside it, so that a misspelt name fails the type
 * check. With `--check` it writes nothing and fails if a declaration is out of date.
 */
import { glob, readFile } from 'node:fs/promises'
import path from 'node:path'

import { format } from 'oxfmt'
import { preprocessCSS, resolveConfig } from 'vite'

import { keepUpToDate } from './generated-file.ts'

const root = path.join(import.meta.dirname, '..')

/** Vite itself reads the names, so the declaration always matches the built page. */
async function classNames(
  file: string,
  config: Awaited<ReturnType<typeof resolveConfig>>,
): Promise<string[]> {
  const { modules } = await preprocessCSS(await readFile(file, 'utf8'), file, config)
  return Object.keys(modules ?? {})
}

async function main(): Promise<void> {
  const config = await resolveConfig({ configFile: path.join(root, 'vite.config.ts') }, 'build')
  const formatting = JSON.parse(await readFile(path.join(root, '.oxfmtrc.json'), 'utf8'))
  for await (const name of glob('renderer/**/*.module.css', { cwd: root })) {
    const names = await classNames(path.join(root, name), config)
    const type = names.map((className) => `'${className}'`).join(' | ') || 'never'
    const source = `declare const styles: Readonly<Record<${type}, string>>\nexport default styles\n`
    const { code } = await format(`${name}.d.ts`, source, formatting)
    await keepUpToDate(`${name}.d.ts`, code)
  }
}

await main()
