/** A single run of the stand-in: its output, its exit, and the orders that change them. */
import { setTimeout } from 'node:timers/promises'

import { carryOut } from '../orders.ts'
import type { ToolOrder } from '../orders.ts'

const STOP_LINE = 'kvluad-uwxrkvc-ube-frdxotaa'

export interface ToolSession {
  /** Writes one record as a line. */
  tell(record: object): Promise<void>
  /** Call this after every file. Does not return if an order ends the run here. */
  fileDone(): Promise<void>
}

export async function openToolSession(home: string, order: ToolOrder): Promise<ToolSession> {
  const { afterFiles = 0, end, stopCode = 0 } = order
  let filesDone = 0
  let heard = ''
  const stopped = Promise.withResolvers<number>()
  process.stdin.setEncoding('utf8').on('data', (piece: string) => {
    heard += piece
    if (heard.split('\n').includes(STOP_LINE)) stopped.resolve(stopCode)
  })
  // The input also closes when the hub is killed.
  process.stdin.on('end', () => stopped.resolve(1))
  const exit = (code: number) => process.stdout.write(order.lastWords ?? '', () => process.exit(code))
  if (end !== 'hangs') void stopped.promise.then(exit)

  const obey = async () => {
    if (filesDone === afterFiles) await carryOut(home, order)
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
