/*
 * Starts the separate processes of the install benchmarks and cleans up after them. The folder and
 * the studio are lent to a callback and removed when it settles, so a benchmark nests the calls
 * and must not keep either for later. Tasks go to a script as one JSON argument, and results come
 * back as JSON on its standard output. A failure becomes an exception here, so that no figure is
 * reported for work that did not succeed.
 */
import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import path from 'node:path'

import { isLeft } from '../../../shared/core/result.ts'
import { makeLineReader } from '../../../main/processes/output.ts'
import { runProgram, runToEnd } from '../../../main/processes/run.ts'
import type { InstallCost, InstallTask } from './install-process.ts'
import type { StudioPlace, StudioPlan } from './studio-process.ts'

const scriptPath = (name: string) => path.join(import.meta.dirname, name)

/** Uses the project's own folder, which is on a disk. The system's temporary folder may be in memory. */
export async function withFolder<T>(work: (folder: string) => Promise<T>): Promise<T> {
  const cache = path.join(import.meta.dirname, '../../../.cache')
  await mkdir(cache, { recursive: true })
  const folder = await mkdtemp(path.join(cache, 'bench-'))
  try {
    return await work(folder)
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

/**
 * Lends a running studio to the work. The studio prints its place as its first line, and that line
 * tells that it is ready.
 */
export async function withStudio<T>(plan: StudioPlan, work: (place: StudioPlace) => Promise<T>): Promise<T> {
  const { promise: firstLine, resolve, reject } = Promise.withResolvers<string>()
  const { read } = makeLineReader(resolve)
  const studio = await runProgram(process.execPath, [scriptPath('studio-process.ts'), JSON.stringify(plan)], {
    onOutput: read,
    // Error output before the first line makes the start fail. Once that line has arrived the
    // promise is settled, and later error output changes nothing.
    onError: (piece) => reject(new Error(piece)),
  })
  if (isLeft(studio)) throw new Error(studio.left.message)
  try {
    // The first line is awaited inside the try block, so a studio that fails to start is also
    // killed.
    return await work(JSON.parse(await firstLine) as StudioPlace)
  } finally {
    void studio.right.kill()
    // Waits for the real end of the process, so that the next benchmark doesn't share the machine
    // with this studio.
    await studio.right.ended
  }
}

export async function installInProcess(task: InstallTask): Promise<InstallCost> {
  const script = scriptPath('install-process.ts')
  const output = await run(process.execPath, script, JSON.stringify(task))
  const cost = JSON.parse(output) as InstallCost
  // An install can end without success and still print its cost, which must not pass for a quick
  // install.
  if (!cost.isFinished) throw new Error('The install did not finish')
  return cost
}

/** Returns the program's output. Throws if the program fails, because a failed tool would make the hub look fast. */
export async function run(program: string, ...programArguments: string[]): Promise<string> {
  const ended = await runToEnd(program, programArguments)
  if (isLeft(ended)) throw new Error(`${program}: ${ended.left.message}`)
  if (ended.right.code !== 0) throw new Error(`${program} failed: ${ended.right.errorOutput}`)
  return ended.right.output
}

export async function secondsOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return (performance.now() - start) / 1000
}
