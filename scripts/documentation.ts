/**
 * Gathers the help pages into the single file that the assistant searches. Each page begins with its title and a
 * sentence about its subject. Its path in the folder is also its path on the documentation website.
 */
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import { buildSettings } from '../shared/build-settings.ts'
import { keepUpToDate } from './generated-file.ts'

const place = 'libs/docs-kelvo'
const folder = path.join(import.meta.dirname, '..', place)

async function readPage(name: string) {
  const content = await readFile(path.join(folder, name), 'utf8')
  const [, title, description] = /^# (.+)\n\n(.+)\n/.exec(content) ?? []
  if (!title || !description) throw new Error(`${name} needs a title and a sentence about its subject`)
  const address = name.replaceAll('\\', '/').replace(/\.md$/, '/')
  return { title, description, docs_url: buildSettings.links.documentation + address, content }
}

const names = (await readdir(folder, { recursive: true })).filter((name) => name.endsWith('.md'))
const pages = await Promise.all(names.toSorted().map(readPage))
await keepUpToDate(`${place}/kelvo-docs-site-map.json`, `${JSON.stringify(pages, null, 2)}\n`)
