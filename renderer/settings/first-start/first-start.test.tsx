import { expect, test } from 'vitest'

import { downloadInstallationDirectoriesProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { DownloadFolderGate } from './download-folder-gate.tsx'

test('the folder picked on the first start is used for builds, and the hub asks only once', async () => {
  const { shell, open, restart } = await startScreenTest()
  const openHub = () => open(<p>The hub</p>, { as: null, gates: [DownloadFolderGate] })
  const page = await openHub()
  await page.sees('Default Game Installation Directory')
  shell.answers.openDialog.push(['/games'])
  await page.press('Browse')
  await page.sees('/games')
  await page.press('I have read and agreed to the Terms of Services')
  await page.press('Complete Setup')
  await page.seesNot('Complete Setup')

  await restart()
  await openHub()
  await page.seesNot('Complete Setup')
  expect(await downloadInstallationDirectoriesProxy.getDefaultDirectoryId()).toBe('/games')
})
