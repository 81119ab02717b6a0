/** Runs the script that stands in its first argument as `node -e` would, in a utility process of Electron. */
import type * as vm from 'node:vm'
import type { MessageEvent, ParentPort } from 'electron'

const { runInThisContext } = require('node:vm') as typeof vm
const { parentPort } = process as unknown as { parentPort: ParentPort }

process.send = (message: unknown) => {
  parentPort.postMessage(message)
  return true
}
parentPort.on('message', ({ data }: MessageEvent) => process.emit('message', data, undefined))
// The text is the hub's own: it comes from the bundle that has started this process.
runInThisContext(process.argv[2]!)
