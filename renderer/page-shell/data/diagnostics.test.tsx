import { expect, test, vi } from 'vitest'

import { supportOf } from '../../../studio/services/diagnostics.ts'
import { downloadManagerProxy, supportBundleProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { useDiagnostic } from './diagnostics.ts'

let told: string | null
let bundle = ''
const nameOf = (file: string) => file.split(/[\\/]/).at(-1)

function Help() {
  const { sendDiagnostic } = useDiagnostic()
  const send = () =>
    sendDiagnostic({ zipLogPath: bundle, description: 'It is slow' }).then(
      () => (told = 'sent'),
      (failure: { load: { sign: string } }) => (told = failure.load.sign),
    )
  return <button onClick={() => void send()}>Send</button>
}

test('a support bundle is removed only after the backend has received it', async () => {
  const { studio, open } = await startScreenTest()
  const page = await open(<Help />, { as: studio.world.member('Ada Brandt') })
  bundle = await downloadManagerProxy.zipAppData({ outputName: 'help', withTracert: false })

  studio.faults.next('POST */files', { status: 403 })
  studio.faults.next('PUT *', { status: 503 })
  // The first one counts as sent although the backend refused its file, because members can't do anything about that.
  for (const outcome of ['sent', 'FetchErrorWithResponse', 'sent', 'FetchErrorNetwork']) {
    told = null
    await page.press('Send')
    await expect.poll(() => told).toBe(outcome)
  }
  const [unwanted, refused, sent, gone] = supportOf(studio.world).sessions
  expect([unwanted, refused, gone].map((session) => session?.isCommitted)).toEqual([false, false, false])
  expect(sent).toMatchObject({ description: 'It is slow', isCommitted: true, files: [nameOf(bundle)] })

  const address = studio.storage.uploadAddress('stolen')
  const stolen = await supportBundleProxy.upload({ file: '../persist/setting', uploadUrls: [address] })
  expect(stolen).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
})

function Crash() {
  const { sendDiagnostic } = useDiagnostic()
  return (
    <button onClick={() => void sendDiagnostic({ outputName: 'hubCrash', withTracert: false })}>Crash</button>
  )
}

test('the bundle of a page that crashes before the sign-in stays on the machine', async () => {
  const { studio, open } = await startScreenTest()
  const zip = vi.spyOn(downloadManagerProxy, 'zipAppData')
  const page = await open(<p />, { as: null, gates: [Crash] })
  await page.press('Crash')
  await expect.poll(() => zip.mock.results.length).toBe(1)
  expect(await zip.mock.results[0]!.value).toMatch(/hubCrash.*\.zip$/)
  expect(supportOf(studio.world).sessions).toEqual([])
})
