/** Keeps the arguments of a run as a whole: their file appears under its final name only once it is written. */
import { renameSync, writeFileSync } from 'node:fs'

const [file, ...args] = process.argv.slice(2)
writeFileSync(`${file}.run.${process.pid}`, JSON.stringify(args))
renameSync(`${file}.run.${process.pid}`, `${file}.run`)
