import { readdirSync } from 'node:fs'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

import type { CDPSession } from 'playwright-core'

setFlagsFromString('--expose-gc')
const collectGarbage = runInNewContext('gc') as () => void

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[], ...unknown[]] } }
  /** The fields of all things, one after another. */
  nodes: number[]
}

/** Left out are compiled code, of which the engine makes more for hours, and what the inspector itself keeps. */
const OWN_TYPES = ['object', 'closure', 'array', 'string', 'concatenated string', 'sliced string', 'regexp']

async function weighObjects(cdp: CDPSession): Promise<number> {
  const chunks: string[] = []
  const keep = ({ chunk }: { chunk: string }) => void chunks.push(chunk)
  cdp.on('HeapProfiler.addHeapSnapshotChunk', keep)
  await cdp.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false })
  cdp.off('HeapProfiler.addHeapSnapshotChunk', keep)
  const { snapshot, nodes } = JSON.parse(chunks.join('')) as HeapSnapshot
  const { node_fields: fields, node_types: types } = snapshot.meta
  const [typeAt, sizeAt] = [fields.indexOf('type'), fields.indexOf('self_size')]
  const own = new Set(OWN_TYPES.map((name) => types[0].indexOf(name)))
  let bytes = 0
  for (let at = 0; at < nodes.length; at += fields.length)
    if (own.has(nodes[at + typeAt]!)) bytes += nodes[at + sizeAt]!
  return bytes
}

/** What the hub holds once nothing is left that could go. */
export async function weigh(cdp: CDPSession) {
  // What the console has shown is kept for whoever opens the developer tools.
  await cdp.send('Runtime.enable')
  await cdp.send('Runtime.discardConsoleEntries')
  for (let time = 0; time < 3; time++) {
    await cdp.send('HeapProfiler.collectGarbage')
    collectGarbage()
  }
  const { nodes, jsEventListeners } = await cdp.send('Memory.getDOMCounters')
  const { heapUsed } = process.memoryUsage()
  return {
    nodes,
    listeners: jsEventListeners,
    pageMB: (await weighObjects(cdp)) / 1e6,
    mainMB: heapUsed / 1e6,
    timers: process.getActiveResourcesInfo().filter((name) => name === 'Timeout').length,
    files: process.platform === 'linux' ? readdirSync('/proc/self/fd').length : 0,
  }
}
export type Weight = Awaited<ReturnType<typeof weigh>>
