import { expect, onTestFinished, test } from 'vitest'

import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { RowMenu } from './row-menu.tsx'
import { makeSample } from './samples/samples.ts'

test('analytics counts an entry once, whether it is chosen with the mouse or a key', async () => {
  const { studio, open } = await startScreenTest()
  const my = makeSample({ build: 'First', target: 'windows::x64' })
  const page = await open(<RowMenu my={my} onUninstall={() => {}} />, {
    as: studio.world.member('Ada Brandt'),
  })
  const heard: string[] = []
  onTestFinished(
    analyticEvent.subscribe('sendGlobalClickEventAnalytic', ({ clickData }) => void heard.push(clickData)),
  )
  await page.press('Actions')
  const entry = await page.find('Uninstall')
  // `detail` is 1 for a mouse and 0 for a key. Mouse clicks are counted elsewhere.
  for (const detail of [1, 0]) entry.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
  expect(heard).toEqual([CLICK_DATA_EVENTS.MY_BUILDS_BUILD_UNINSTALL])
})
