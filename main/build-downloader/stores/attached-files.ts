/** Downloads a file that is attached to a build, and saves it where the member chooses. */
import path from 'node:path'

import { BuildAttachedFileChannels } from '../../../shared/installers/attached-file.ts'
import type { BuildAttachedFileRequest } from '../../../shared/installers/attached-file.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import type { Page } from '../../shell/shell.ts'

/** False if the member has cancelled. */
async function saveAttachedFile(
  { shell, machine }: Hub,
  { url, filename }: BuildAttachedFileRequest,
  page: Page,
): Promise<boolean> {
  // The name comes from the member who attached the file, and must not determine the folder.
  const chosen = await shell.saveDialog(page, { defaultPath: path.win32.basename(filename) })
  if (!chosen) return false
  const response = await machine.fetch(url)
  if (!response.ok) throw new Error(`The file could not be downloaded (${response.status})`)
  // Streamed, because attachments such as recordings may have gigabytes and not fit into memory.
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
