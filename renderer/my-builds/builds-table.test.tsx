import { useState } from 'react'
import { expect, test, vi } from 'vitest'

import { left } from '../../shared/core/result.ts'
import { InstallationEngineContext } from '../installation/engine.ts'
import type { ActionApis } from '../installation/engine.ts'
import { controlIdOf } from '../installation/samples/make-known.ts'
import { makeStandInEngine } from '../installation/samples/stand-in-engine.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { TableSection } from './builds-table.tsx'
import type { MyBuild } from './my-build.ts'
import { makeSample } from './samples/samples.ts'
import type { MyBuildSample } from './samples/samples.ts'

type OnUninstall = (builds: readonly MyBuild[], onDone?: () => void) => void

async function openTable(
  samples: readonly MyBuildSample[],
  { apis = {}, onUninstall = () => {} }: { apis?: Partial<ActionApis>; onUninstall?: OnUninstall } = {},
) {
  const { studio, open } = await startScreenTest()
  const builds = samples.map(makeSample)
  const { engine, tell } = makeStandInEngine({ apis })
  function Table() {
    const [visible, setVisible] = useState(builds)
    return (
      <InstallationEngineContext value={engine}>
        <button onClick={() => setVisible((shown) => shown.slice(1))}>Hide the first</button>
        <TableSection
          builds={builds}
          visible={visible}
          isComplete
          error={null}
          onRefresh={() => {}}
          isUninstalling={false}
          onUninstall={onUninstall}
        />
      </InstallationEngineContext>
    )
  }
  const page = await open(<Table />, { as: studio.world.member('Ada Brandt', 'admin') })
  return { ...page, tell }
}

const refuse = vi.fn(async () => left('Its drive is not connected'))

test.each<[string, MyBuildSample, Partial<ActionApis>]>([
  ['Resume', { build: 'harbour', state: 'paused' }, { doResume: refuse }],
  ['Resume', { build: 'harbour', state: 'half repaired' }, { doResume: refuse }],
  ['Repair', { build: 'harbour', state: 'broken' }, { doRepair: refuse as never }],
])('%s shows why it could not start', async (name, sample, apis) => {
  const page = await openTable([sample], { apis })
  await page.press(name)
  await page.sees('Its drive is not connected')
})

test("a verification that can't start names its build", async () => {
  const page = await openTable([{ build: 'harbour' }, { build: 'lagoon' }], {
    apis: { doVerify: refuse as never },
  })
  await page.press('lagoon')
  await page.press('Verify')
  await page.sees('lagoon cannot be verified. Its drive is not connected')
})

test('errors of smart builds are shown on this page, too', async () => {
  const { tell, find, sees } = await openTable([{ build: 'harbour', isSmart: true }])
  await find('harbour')
  tell('smartError', controlIdOf('harbour'), { job: 'Verify', code: '101', text: 'Insufficient space' })
  await sees('Failed to verify harbour. There is not enough space on the disk.')
})

test('a build that is selected during an uninstall stays selected', async () => {
  const onUninstall = vi.fn<OnUninstall>()
  const page = await openTable([{ build: 'harbour' }, { build: 'lagoon' }], { onUninstall })
  await page.press('harbour')
  await page.press('Uninstall')
  await page.press('lagoon')
  await page.sees('2 selected')
  onUninstall.mock.calls[0]![1]!()
  await page.sees('1 selected')
})

test('the checkbox for all builds is mixed while a filter hides the only selected build', async () => {
  const page = await openTable([{ build: 'harbour' }, { build: 'lagoon' }])
  await page.press('harbour')
  await page.press('Hide the first')
  const all = await page.find('All builds')
  await vi.waitFor(() => expect(all.getAttribute('aria-checked')).toBe('mixed'))
  await page.press('Hide the first')
  await page.sees('No results found')
})
