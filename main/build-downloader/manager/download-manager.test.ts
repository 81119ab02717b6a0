import { rm, writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test } from 'vitest'

import { ControlBindingChannels } from '../../../shared/installers/control-binding.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { DownloadManagerPathsHelper, resolveControlBackupPath, resolveControlPath } from '../stores/paths.ts'

test('a lost list of plain builds takes no smart build from its card', async () => {
  const running = await startTestHub()
  onTestFinished(running.stop)
  const { page } = running
  for (const type of ['smartbuild', 'buildinfo']) {
    await page.ask(ControlBindingChannels.add, { controlId: type, criteria: { base: { type } } })
  }
  const paths = DownloadManagerPathsHelper.make(running.hub.use(dataDirPaths))
  await running.restart({
    async prepare() {
      // What a crash of the whole machine can leave.
      await writeFile(resolveControlPath(paths), '')
      await rm(resolveControlBackupPath(paths), { force: true })
    },
  })
  const bindings = await running.page.ask(ControlBindingChannels.getAll, null)
  expect(bindings.map(({ controlId }) => controlId)).toEqual(['smartbuild'])
})
