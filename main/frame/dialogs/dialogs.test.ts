import { expect, test } from 'vitest'

import { ShellDialogBridgeChannels } from '../../../shared/frame/shell-dialogs.ts'
import { startTestHub } from '../../../test/harness/hub.ts'

test('the page gets the chosen paths, and null when the member cancels', async () => {
  const hub = await startTestHub()
  const options = { properties: ['openDirectory' as const], defaultPath: '/games' }
  hub.shell.answers.openDialog.push(['/games/comet'])
  const choose = () => hub.page.ask(ShellDialogBridgeChannels.showOpenDialogSync, options)
  expect(await choose()).toEqual(['/games/comet'])
  expect(await choose()).toBeNull()
  expect(hub.shell.recorded('openDialog')).toEqual([options, options])
  await hub.stop()
})
