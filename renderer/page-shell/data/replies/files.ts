import { fetchFileByAddonType, fetchFileByGame } from '../../../../shared/api/files/operations.ts'
import {
  fetchFileContent,
  fetchFileContentLength,
  fetchFilePartialContent,
  readFileLength,
} from '../../../../shared/api/files/stored-files.ts'
import { isLeft, mapRight, right } from '../../../../shared/core/result.ts'
import { fetchState, mutation, retried } from '../../../foundation/backend/backend.ts'
import { electronDialogBridgeProxy } from '../../../foundation/proxies/proxies.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

export const useFileByGame = fetchState(retried(fetchFileByGame), screenErrors)
export const useFileByAddonType = fetchState(retried(fetchFileByAddonType), screenErrors)

/** As text. */
export const useFileContent = fetchState(fetchFileContent, screenErrors)

/** In bytes. */
export const useFileContentLength = fetchState(
  async (file: Parameters<typeof fetchFileContentLength>[0]) =>
    mapRight(await fetchFileContentLength(file), readFileLength),
  { start: 0, ...screenErrors },
)

/** The lines between two bytes. */
export const useFilePartialContent = fetchState(
  async (part: Parameters<typeof fetchFilePartialContent>[0]) =>
    mapRight(await fetchFilePartialContent(part), (text) => text.split('\n')),
  { start: [], ...freshErrors },
)

interface FileToSave {
  fileUrl: string
  fileName: string
}

const useFileToSave = mutation(async ({ fileUrl, fileName }: FileToSave) => {
  const content = await fetchFileContent({ fileUrl })
  if (isLeft(content)) return content
  await electronDialogBridgeProxy.saveText({ fileName, text: content.right })
  return right(null)
}, screenErrors)

/** Offers the file's text to the member under a name of its own. */
export function useDownloadFile() {
  const { isLoading, error, mutate } = useFileToSave()
  return { isDownloading: isLoading, error, downloadFile: mutate }
}
