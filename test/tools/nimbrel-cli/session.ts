/** One run of the stand-in: its output, its end, and the orders that change both. */
import { existsSync, writeFileSync } from 'node:fs'
import { setTimeout } from 'node:timers/promises'

import type { ToolOrder } from './orders.ts'

const STOP_LINE = 'kvluad-uwxrkvc-ube-frdxotaa'

export interface Session {
  /** Writes one record as a line. */
  tell(record: object): Promise<void>
  /** To be called after every file. Doesn't return when the run ends here. */
  fileDone(): Promise<void>
}

export async function openSession(home: string, order: ToolOrder): Promise<Session> {
  const { afterFiles = 0, end, stopCode = 0 } = order
  let filesDone = 0
  let heard = ''
  const stopped = Promise.withResolvers<void>()
  process.stdin.setEncoding('utf8').on('data', (piece: string) => {
    heard += piece
    if (heard.split('\n').includes(STOP_LINE)) stopped.resolve()
  })
  // A hub that has gone without a word closes the input as well.
  process.stdin.on('end', stopped.resolve)
  if (end !== 'hangs') void stopped.promise.then(() => process.exit(stopCode))

  async function obey(): Promise<void> {
    if (filesDone !== afterFiles) return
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

  await obey()
  return {
    async tell(record) {
      const line = `${JSON.stringify(record)}\r\n`
      const half = order.splits ? Math.floor(line.length / 2) : line.length
      process.stdout.write(line.slice(0, half))
      if (half === line.length) return
      await setTimeout(5)
      process.stdout.write(line.slice(half))
    },
    async fileDone() {
      filesDone++
      await obey()
    },
  }
}
