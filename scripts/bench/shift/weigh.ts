import type { CDPSession } from 'playwright-core'

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[], ...unknown[]] } }
  /** The fields of all objects, one after another. */
  nodes: number[]
}

/**
 * The types of objects that are counted. Compiled code is left out, because the engine produces it for hours, and so
 * are the inspector's own objects.
 */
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

/** The page's memory, elements and listeners after all garbage was collected. */
export async function weighPage(cdp: CDPSession) {
  // The browser keeps all console messages for the developer tools.
  await cdp.send('Runtime.enable')
  await cdp.send('Runtime.discardConsoleEntries')
  for (let time = 0; time < 3; time++) await cdp.send('HeapProfiler.collectGarbage')
  const { nodes, jsEventListeners } = await cdp.send('Memory.getDOMCounters')
  return { nodes, listeners: jsEventListeners, pageMB: (await weighObjects(cdp)) / 1e6 }
}
