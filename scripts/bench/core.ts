/** Measures how fast data from outside is checked. */
import { list, number, optional, record, text } from '../../shared/core/codec.ts'
import type { Figure } from '../bench.ts'

const Block = record({ id: text, size: number, hash: optional(text) }, 'Block')

function decodeMillionRecords(): Figure {
  const blocks = Array.from({ length: 1_000_000 }, (_, at) => ({ id: `b${at}`, size: at, hash: 'x' }))
  const codec = list(Block)
  const startedMs = performance.now()
  if (!codec.is(blocks)) throw new Error('The records were rejected')
  return { what: '1,000,000 records decoded', value: performance.now() - startedMs, unit: 'ms', atMost: 300 }
}

export default [decodeMillionRecords]
