import { fetchFileByAddonType, fetchFileByGame } from '../../../../shared/api/files/operations.ts'
import {
  fetchFileContent,
  fetchFileContentLength,
  fetchFilePartialContent,
  readFileLength,
} from '../../../../shared/api/files/stored-files.ts'
import { mapRight } from '../../../../shared/core/result.ts'
import { fetchState, mutation, retried } from '../../../foundation/backend/backend.ts'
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

const useFileToSave = mutation(fetchFileContent, { ...screenErrors, gives: 'reply' })

interface FileToSave {
  fileUrl: string
  fileName: string
}

/** Offers the file's text to the member under a name of its own. */
export function useDownloadFile() {
  const { isLoading, error, mutate } = useFileToSave()
  return {
    isDownloading: isLoading,
    error,
    downloadFile: ({ fileUrl, fileName }: FileToSave, { onError }: Pick<Told, 'onError'> = {}) =>
      mutate({ fileUrl }, { onSuccess: (text) => saveText(fileName, text), ...(onError && { onError }) }),
  }
}
type Told = NonNullable<Parameters<ReturnType<typeof useFileToSave>['mutate']>[1]>

function saveText(fileName: string, text: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(new Blob([text], { type: 'text/plain' }))
  link.download = fileName
  link.click()
  URL.revokeObjectURL(link.href)
}
