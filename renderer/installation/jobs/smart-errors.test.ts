import { expect, test, vi } from 'vitest'

import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import type { CardTools } from './card-jobs.ts'
import { reactToSmartError } from './smart-errors.ts'

test.each<[SmartBuildError['job'], string, string[]]>([
  ['Download', '9', ['Failed to download']],
  ['Download', '3', []],
  ['Repair', '3', ['Failed to repair']],
  ['Staging', '103', ['Failed to download. Its drive is not connected.']],
])('%s that ends with %s tells the member %j', async (job, code, told) => {
  const warn = vi.fn()
  const tools = {
    notify: { warn },
    known: { installation: { current: null } },
    engine: { actionApis: { sendDiagnostic: async () => {} } },
  }
  await reactToSmartError({ job, code, text: 'Error CLI' }).run(tools as unknown as CardTools)
  expect(warn.mock.calls.flat()).toEqual(told)
})
