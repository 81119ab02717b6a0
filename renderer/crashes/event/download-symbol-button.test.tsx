import { expect, onTestFinished, test, vi } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { DownloadSymbolButton } from './download-symbol-button.tsx'

test('the button downloads the symbol files of a build', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => opened.mockRestore())
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const { id: buildId, row } = comet.build()
  const build = {
    namespace: ada.namespace,
    gameId: comet.id,
    gameVersionId: row.game_version_id,
    buildId,
  }
  studio.storage.put(`symbols/${buildId}/symbols.zip`, 'symbols')
  const page = await open(<DownloadSymbolButton {...build} label="Build Symbol" />, { as: ada })
  await vi.waitFor(async () => {
    await page.press('Build Symbol')
    expect(opened).toHaveBeenCalled()
  })
  expect(opened.mock.calls[0]![0]).toContain('symbols.zip')
})
