/**
 * What a test tells a stand-in to do wrong. Every order is a file of its own and serves one run, so that a test
 * can give orders while the tool runs.
 */
import { existsSync, writeFileSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'

export interface ToolOrder {
  /** Such as "download", "stage install" or "upload". */
  command: string
  /** The order takes effect once this many files are done. */
  afterFiles?: number
  /** Gets the run's process id when the order takes effect. */
  pidFile?: string
  /** Written to the standard output, or error, when the order takes effect. */
  print?: string
  printError?: string
  /** Waits until this file exists, and then goes on as usual. */
  until?: string
  /**
   * An exit code. "killed" ends with a signal, "waits" goes on only to be stopped, and "hangs" doesn't even hear
   * that. Without an end the command goes on.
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
    const order = JSON.parse(await readFile(file, 'utf8')) as ToolOrder
    if (order.command !== command) continue
    await rm(file)
    return order
  }
  return { command }
}

/** To be called when the order takes effect. Doesn't return when the run ends here. */
export async function carryOut(home: string, order: ToolOrder): Promise<void> {
  const { end } = order
  if (order.pidFile) writeFileSync(order.pidFile, String(process.pid))
  if (order.print) process.stdout.write(order.print)
  if (order.printError) process.stderr.write(order.printError)
  while (order.until && !existsSync(order.until) && existsSync(home)) await setTimeout(20)
  if (typeof end === 'number') process.exit(end)
  if (end === 'killed') process.kill(process.pid, 'SIGKILL')
  // Nobody may ever end this run, so it ends with the folder in which the test has put the tool.
  while (end !== undefined && existsSync(home)) await setTimeout(50)
  if (end !== undefined) process.exit(1)
}
