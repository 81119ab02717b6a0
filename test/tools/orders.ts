/**
 * Orders with which a test makes a stand-in fail or wait. Each order is a separate file and applies to one run, so a
 * test can give orders while the tool runs.
 */
import { existsSync, writeFileSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'

export interface ToolOrder {
  /** Such as "download", "stage install" or "upload". */
  command: string
  /** The order takes effect after this many files. */
  afterFiles?: number
  /** The run's process id is written to this file when the order takes effect. */
  pidFile?: string
  /** Written to the standard output, or error, when the order takes effect. */
  print?: string
  printError?: string
  /** Waits until this file exists, and then continues normally. */
  until?: string
  /**
   * How the run ends: a number is its exit code, "killed" ends it with a signal, "waits" lets it wait until it is
   * stopped, and "hangs" makes it ignore that, too. By default the command continues.
   */
  end?: number | 'killed' | 'waits' | 'hangs'
  /** The exit code after the stop line. */
  stopCode?: number
  /** Written to the standard output after the stop line. */
  lastWords?: string
  /** Writes each record in two pieces. */
  splits?: boolean
}

const folderOf = (home: string) => path.join(home, 'orders')

let count = 0

export async function giveOrder(home: string, order: ToolOrder): Promise<void> {
  const file = path.join(folderOf(home), `${String(count++).padStart(6, '0')}.json`)
  await mkdir(folderOf(home), { recursive: true })
  await writeFile(`${file}.new`, JSON.stringify(order))
  await rename(`${file}.new`, file)
}

export async function takeOrder(home: string, command: string): Promise<ToolOrder> {
  const names = await readdir(folderOf(home)).catch(() => [])
  for (const name of names.filter((other) => other.endsWith('.json')).toSorted()) {
    const file = path.join(folderOf(home), name)
    // Another run may just have taken it.
    const text = await readFile(file, 'utf8').catch(() => null)
    if (text === null) continue
    const order = JSON.parse(text) as ToolOrder
    if (order.command !== command) continue
    await rm(file)
    return order
  }
  return { command }
}

/** Call this when the order takes effect. Does not return if the order ends the run. */
export async function carryOut(home: string, order: ToolOrder): Promise<void> {
  const { end } = order
  if (order.pidFile) writeFileSync(order.pidFile, String(process.pid))
  if (order.print) process.stdout.write(order.print)
  if (order.printError) process.stderr.write(order.printError)
  while (order.until && !existsSync(order.until) && existsSync(home)) await setTimeout(20)
  if (typeof end === 'number') process.exit(end)
  if (end === 'killed') process.kill(process.pid, 'SIGKILL')
  // This run may never be stopped, so it also ends when the test deletes its folder.
  while (end !== undefined && existsSync(home)) await setTimeout(50)
  if (end !== undefined) process.exit(1)
}
