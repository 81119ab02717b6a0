/** Runs the script in its first argument as `node -e` would, but in a utility process of Electron. */
import type * as vm from 'node:vm'
import type { MessageEvent, ParentPort } from 'electron'

const { runInThisContext } = require('node:vm') as typeof vm
const { parentPort } = process as unknown as { parentPort: ParentPort }

process.send = (message: unknown) => {
  parentPort.postMessage(message)
  return true
}
parentPort.on('message', ({ data }: MessageEvent) => process.emit('message', data, undefined))
// The script is safe to run: it comes from the hub that has started this process.
runInThisContext(process.argv[2]!)
