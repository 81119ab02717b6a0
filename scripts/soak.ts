/**
 * Runs the whole life of an installed build many times, each time differently: `npm run soak`. `npm run soak -- 20`
 * runs it twenty times, `npm run soak -- --seeds 7,12` repeats the failed runs with these seeds.
 */
import { randomInt } from 'node:crypto'
import { availableParallelism } from 'node:os'
import { parseArgs } from 'node:util'

// Everything may take ten times as long on a busy machine, and only a run that hangs has failed.
process.env['TEST_PATIENCE_MS'] ??= '300000'
const { liveBuildLife } = await import('../test/journeys/build-life.ts')

const DEFAULT_LIVES = 100

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { seeds: { type: 'string' }, at: { type: 'string' } },
})
const seeds =
  values.seeds?.split(',').map(Number) ??
  Array.from({ length: Number(positionals[0] ?? DEFAULT_LIVES) }, () => randomInt(1_000_000))
const atOnce = Number(values.at ?? Math.ceil(availableParallelism() / 2))

let failed = 0
let next = 0

async function runOneAfterAnother(): Promise<void> {
  while (next < seeds.length) {
    const seed = seeds[next++]!
    const startedMs = performance.now()
    const { failure, events, folder } = await liveBuildLife(seed)
    const seconds = ((performance.now() - startedMs) / 1000).toFixed(1)
    console.log(`${failure === null ? 'ok    ' : 'FAILED'} ${seed} (${seconds} s)`)
    if (failure === null) continue
    failed += 1
    console.log([failure, ...events, `Its files are in ${folder}`].map((line) => `    ${line}`).join('\n'))
  }
}

await Promise.all(Array.from({ length: atOnce }, runOneAfterAnother))
console.log(`${seeds.length - failed} passed, ${failed} failed`)
process.exit(failed === 0 ? 0 : 1)
