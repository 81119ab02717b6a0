/** Searches the documentation that is shipped with the hub. */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { decode, describeMismatchPaths, list, record, text as textCodec } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { hubTool, textProperty } from './tool.ts'
import type { ToolCall } from './tool.ts'

const DocsSiteMapEntryCodec = record(
  {
    title: textCodec,
    /** One sentence. */
    description: textCodec,
    docs_url: textCodec,
    /** The whole page in Markdown. */
    content: textCodec,
  },
  'DocsSiteMapEntry',
)
type DocsSiteMapEntry = TypeOf<typeof DocsSiteMapEntryCodec>

async function readSiteMap({ hub }: Pick<ToolCall, 'hub'>): Promise<DocsSiteMapEntry[]> {
  const file = path.join(hub.libs.getLibsDirPath(), 'docs-kelvo', 'kelvo-docs-site-map.json')
  const pages = decode(list(DocsSiteMapEntryCodec), JSON.parse(await readFile(file, 'utf8')))
  if (isLeft(pages)) throw new Error(describeMismatchPaths(pages.left))
  return pages.right
}

function scoreOf(page: DocsSiteMapEntry, phrase: string): number {
  const [title, description] = [page.title.toLowerCase(), page.description.toLowerCase()]
  const words = phrase.split(/\s+/).filter((word) => word !== '')
  const countIn = (text: string) => words.filter((word) => text.includes(word)).length
  return (
    (title === phrase ? 1000 : description === phrase ? 500 : 0) +
    (title.includes(phrase) ? 200 : description.includes(phrase) ? 50 : 0) +
    countIn(title) * 100 +
    countIn(description) * 10
  )
}

const MOST_PAGES = 3
const PREVIEW_LENGTH = 1500

export const DocumentationSearchToolDescription = hubTool({
  name: 'search_documentations',
  description:
    'Search Kelvo docs by keywords. Returns ranked results with title, description, URL, and content.',
  properties: { keywords: textProperty('Search keywords (space-separated)') },
  required: ['keywords'],
  async run({ input, ...call }) {
    const phrase = input.keywords.toLowerCase()
    const pages = await readSiteMap(call).catch(() => [])
    return pages
      .map((page) => ({ page, score: scoreOf(page, phrase) }))
      .filter(({ score }) => score > 0)
      .toSorted((a, b) => b.score - a.score)
      .slice(0, MOST_PAGES)
      .map(({ page: { docs_url, content } }) => ({
        docs_url,
        content_preview: content.slice(0, PREVIEW_LENGTH),
      }))
  },
})

export const GetKelvoDetailDocsToolDescription = hubTool({
  name: 'get_detail_documentation',
  description: 'Get full content of specific Kelvo doc page by URL.',
  properties: { docs_url: textProperty('Documentation URL') },
  required: ['docs_url'],
  async run({ input, ...call }) {
    const page = (await readSiteMap(call)).find(({ docs_url }) => docs_url === input.docs_url)
    return page?.content ?? ''
  },
})
