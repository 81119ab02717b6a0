/**
 * Runs the studio on its own: node studio/main.ts --port 4600
 *
 * --world FILE   a module whose default function receives the started studio and fills it (default: the sample studio)
 * --seed TEXT    gives other ids, tokens and file contents
 */
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'

import { startStudio } from './studio.ts'
import type { Studio } from './studio.ts'
import { fillSampleStudio } from './sample-studio.ts'

const { values } = parseArgs({
  options: { port: { type: 'string' }, world: { type: 'string' }, seed: { type: 'string' } },
})

const studio = await startStudio({
  port: Number(values.port ?? 0),
  ...(values.seed !== undefined && { seed: values.seed }),
  keepsRequests: false,
})
if (values.world === undefined) {
  fillSampleStudio(studio)
} else {
  const module = (await import(pathToFileURL(resolve(values.world)).href)) as {
    default(studio: Studio): unknown
  }
  await module.default(studio)
}

console.log(`The studio listens at ${studio.baseUrl}`)
for (const [name, value] of Object.entries(studio.hubVars)) console.log(`${name}=${value}`)

const stop = () => void studio.stop().then(() => process.exit(0))
process.once('SIGINT', stop)
process.once('SIGTERM', stop)
