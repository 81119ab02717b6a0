import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { makeKnown } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import { states } from '../samples/states.ts'
import { repairOnce } from './build-jobs.tsx'
import type { CardTools } from './card-jobs.ts'

test('a build that a repair has left damaged is repaired by itself only once it was whole again', async () => {
  const repairs: string[] = []
  let finish = () => {}
  let isRefused = true
  const { engine } = makeStandInEngine({
    apis: {
      async doRepair({ binding }) {
        repairs.push(binding.controlId)
        return isRefused ? left(null) : right(null)
      },
      onInstallFinish: ({ id, callback }) => void (finish = () => callback(id)),
    },
  })
  const tools = { known: makeKnown(states.Installed.Damaged), engine } as CardTools
  const find = async (times: number) => {
    await repairOnce.run(tools)
    expect(repairs).toHaveLength(times)
  }
  await find(1)
  isRefused = false
  await find(2)
  await find(2)
  finish()
  await find(3)
})
