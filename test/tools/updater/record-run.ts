/** Stores the arguments of a run. The file gets its final name only when it is complete. */
import { renameSync, writeFileSync } from 'node:fs'

const [file, ...args] = process.argv.slice(2)
writeFileSync(`${file}.run.${process.pid}`, JSON.stringify(args))
renameSync(`${file}.run.${process.pid}`, `${file}.run`)
