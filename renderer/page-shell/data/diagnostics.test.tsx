import { existsSync } from 'node:fs'
import path from 'node:path'

import { expect, test } from 'vitest'

import { supportOf } from '../../../studio/services/diagnostics.ts'
import { downloadManagerProxy, supportBundleProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useDiagnostic } from './diagnostics.ts'

const told: unknown[] = []
let bundle = ''

function Help() {
  const { sendDiagnostic } = useDiagnostic()
  const send = () =>
    sendDiagnostic({ zipLogPath: bundle, description: 'It is slow' }).then(
      () => told.push('sent'),
      (failure: { load: { data: { code: number } } }) => told.push(failure.load.data.code),
    )
  return <button onClick={() => void send()}>Send</button>
}

test('a support bundle is removed once the backend has it, and not before', async () => {
  const { studio, open } = await startScreenTest()
  const page = await open(<Help />, { as: studio.world.member('Ada Brandt') })
  bundle = await downloadManagerProxy.zipAppData({ outputName: 'help', withTracert: false })

  studio.faults.next('PUT *', { status: 503 })
  await page.press('Send')
  await expect.poll(() => told).toEqual([503])
  expect([existsSync(bundle), supportOf(studio.world).sessions[0]?.isCommitted]).toEqual([true, false])

  await page.press('Send')
  await expect.poll(() => told).toEqual([503, 'sent'])
  expect(supportOf(studio.world).sessions[1]).toMatchObject({
    description: 'It is slow',
    isCommitted: true,
    files: [path.basename(bundle)],
  })
  expect(existsSync(path.dirname(bundle))).toBe(false)

  const address = studio.storage.uploadAddress('stolen')
  const stolen = await supportBundleProxy.upload({ file: '../persist/setting', uploadUrls: [address] })
  expect(stolen).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
})
