import { expect, test, vi } from 'vitest'

import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import { makeKnown } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import type { CardTools } from './card-jobs.ts'
import { reactToSmartError } from './smart-errors.ts'

test.each<[SmartBuildError['job'], string, string[]]>([
  ['Download', '9', ['Failed to download']],
  ['Download', '3', []],
  ['Repair', '3', ['Failed to repair']],
  ['Staging', '103', ['Failed to download. Its drive is not connected.']],
])('a job "%s" that fails with the code %s shows %j', async (job, code, told) => {
  const warn = vi.fn()
  const tools = {
    notify: { warn },
    known: { installation: { current: null } },
    engine: { actionApis: { sendDiagnostic: async () => {} } },
  }
  await reactToSmartError({ job, code, text: 'Error CLI' }).run(tools as unknown as CardTools)
  expect(warn.mock.calls.flat()).toEqual(told)
})

test.each([
  ['download', undefined, true],
  ['update', 'harbour-4795', false],
])('a full drive cancels the %s and locks its track until there is space', async (_, before, isDownload) => {
  const { engine, asked } = makeStandInEngine()
  const known = makeKnown({ id: 'nightly', track: 'Desktop', isSmart: true, state: 'downloading', before })
  const setState = vi.fn((change: (locked: object) => object) => change({ other: {} }))
  const error: SmartBuildError = {
    job: 'Download',
    code: '101',
    text: 'Insufficient space',
    availableDiskSpace: [],
  }
  await reactToSmartError(error).run({ known, engine, storage: { setState } } as unknown as CardTools)
  expect(setState).toHaveReturnedWith({ other: {}, nightly: { availableDiskSpace: [], isDownload } })
  expect(asked).toEqual(['cancel'])
})

test('two cards with the same build show an error once', async () => {
  const warn = vi.fn()
  const { engine } = makeStandInEngine()
  const tools = { notify: { warn }, known: makeKnown({ track: 'Desktop' }), engine }
  const job = reactToSmartError({ job: 'Verify', code: '9', text: 'Error CLI' })
  await job.run(tools as unknown as CardTools)
  await job.run(tools as unknown as CardTools)
  expect(warn).toHaveBeenCalledOnce()
})
