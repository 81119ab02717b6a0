/** Saves a file that is attached to a build where the member wants it. */
import path from 'node:path'

import { BuildAttachedFileChannels } from '../../../shared/installers/attached-file.ts'
import type { BuildAttachedFileRequest } from '../../../shared/installers/attached-file.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import type { Page } from '../../shell/shell.ts'

/** False when the member has changed their mind. */
async function saveAttachedFile(
  { shell, machine }: Hub,
  { url, filename }: BuildAttachedFileRequest,
  page: Page,
): Promise<boolean> {
  // Whoever has attached the file has named it, and must not choose the folder as well.
  const chosen = await shell.saveDialog(page, { defaultPath: path.win32.basename(filename) })
  if (!chosen) return false
  const response = await machine.fetch(url)
  if (!response.ok) throw new Error(`The file could not be downloaded (${response.status})`)
  // Piece by piece: members attach gigabytes, such as a recording, and no memory would hold them.
  await writeFileSafely(path.resolve(chosen), response.body ?? '')
  return true
}

export const buildAttachedFilesFeature: Feature = {
  name: 'build attached files',
  channels: [BuildAttachedFileChannels],
  start(hub) {
    const { saveSuccessfully, error } = BuildAttachedFileChannels
    hub.bridge.bindEndpoints(BuildAttachedFileChannels, {
      async download(request, page) {
        try {
          if (await saveAttachedFile(hub, request, page)) page.send(saveSuccessfully.channel, null)
        } catch (thrown) {
          page.send(error.channel, { message: thrown instanceof Error ? thrown.message : String(thrown) })
        }
      },
    })
  },
}
