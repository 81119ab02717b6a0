/**
 * Measures the hub's speed beside that of the machine: `npm run bench`, or `npm run bench -- core install`. Each file
 * in `bench/` (or folder with an `index.ts`) exports a list of measurements. To run a single file of a folder, name
 * it: `npm run bench -- install/large-file`.
 */
import { existsSync, readdirSync } from 'node:fs'
import path from 'node:path'

export interface Figure {
  what: string
  value: number
  unit: string
  /** The limit that the figure must not exceed. */
  atMost?: number
  /** The limit that the figure must not fall below. */
  atLeast?: number
}

export type Measurement = () => Figure | readonly Figure[] | Promise<Figure | readonly Figure[]>

const folder = path.join(import.meta.dirname, 'bench')

const fileOf = (name: string) =>
  [path.join(folder, `${name}.ts`), path.join(folder, name, 'index.ts')].find((file) => existsSync(file))

const isMet = ({ value, atMost = Infinity, atLeast = -Infinity }: Figure) =>
  value <= atMost && value >= atLeast

function print(figure: Figure): void {
  const limit = figure.atMost ?? figure.atLeast
  const aim = limit === undefined ? '' : `${figure.atMost === undefined ? 'at least' : 'at most'} ${limit}`
  const value = `${Number(figure.value.toPrecision(3))} ${figure.unit}`
  console.log(`${isMet(figure) ? '  ' : '! '}${figure.what.padEnd(70)} ${value.padStart(14)}  ${aim}`)
}

async function main(): Promise<void> {
  const asked = process.argv.slice(2)
  const names =
    asked.length > 0
      ? asked
      : readdirSync(folder)
          .map((name) => path.parse(name).name)
          .sort()
  for (const name of names) {
    const file = fileOf(name)
    if (!file) throw new Error(`There is no benchmark named '${name}'`)
    console.log(`\n${name}`)
    const { default: measurements } = (await import(file)) as { default: readonly Measurement[] }
    for (const measure of measurements) for (const figure of [await measure()].flat()) print(figure)
  }
}

await main()
// A hub that was measured may still be retrying to save its records.
process.exit()
