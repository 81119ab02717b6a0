import { mkdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import { ShellDialogBridgeChannels } from '../../../shared/frame/shell-dialogs.ts'
import { startTestHub } from '../../../test/harness/hub.ts'

test('the page gets the chosen paths, or null when the member cancels', async () => {
  const hub = await startTestHub()
  const options = { properties: ['openDirectory' as const], defaultPath: '/games' }
  hub.shell.answers.openDialog.push(['/games/comet'])
  const choose = () => hub.page.ask(ShellDialogBridgeChannels.showOpenDialogSync, options)
  expect(await choose()).toEqual(['/games/comet'])
  expect(await choose()).toBeNull()
  expect(hub.shell.recorded('openDialog')).toEqual([options, options])
  await hub.stop()
})

test('a text is saved where the member wants it, and a failure is reported', async () => {
  const hub = await startTestHub()
  const save = () =>
    hub.page.ask(ShellDialogBridgeChannels.saveText, { fileName: '../game.log', text: 'hello' })
  const [file, folder] = ['chosen.log', 'folder'].map((name) => path.join(hub.folder, name)) as [
    string,
    string,
  ]
  await mkdir(path.join(folder, 'full'), { recursive: true })
  hub.shell.answers.saveDialog.push(file, undefined, folder)
  for (let times = 0; times < 3; times++) await save()
  expect(await readFile(file, 'utf8')).toBe('hello')
  expect(hub.shell.recorded('saveDialog')).toEqual(Array(3).fill({ defaultPath: 'game.log' }))
  expect(hub.shell.recorded('messageBox')).toMatchObject([{ message: expect.stringContaining(folder) }])
  await hub.stop()
})
