import { fetchFileByAddonType, fetchFileByGame } from '../../../../shared/api/files/operations.ts'
import {
  fetchFileContent,
  fetchFileContentLength,
  fetchFilePartialContent,
  readFileLength,
} from '../../../../shared/api/files/stored-files.ts'
import type { StoredFile } from '../../../../shared/api/files/stored-files.ts'
import { isLeft, left, mapRight, right } from '../../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../../shared/request/failures.ts'
import type { Fetched } from '../../../../shared/request/guards.ts'
import { StatusCodes } from '../../../../shared/request/status-codes.ts'
import { fetchState, mutation, retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { electronDialogBridgeProxy } from '../../../foundation/proxies/proxies.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

export const useFileByGame = fetchState(retried(fetchFileByGame), screenErrors)
export const useFileByAddonType = fetchState(retried(fetchFileByAddonType), screenErrors)

const neverStored = FetchErrorWithResponse.make({ code: StatusCodes.NOT_FOUND, url: '' })

/**
 * Reads are cancelled when the component unmounts. An empty address means that the file was never stored, so it is
 * reported as missing and not as a network error.
 */
const storedFile =
  <File extends StoredFile, T>(read: (file: File) => Promise<Fetched<T>>) =>
  async ({ apiAsyncParam, ...file }: Omit<File, 'signal'> & Caller) =>
    file.fileUrl === ''
      ? left(neverStored)
      : read({ ...file, signal: apiAsyncParam.getAbortControllerSignal() } as unknown as File)

/**
 * The backend signs the addresses of files again each time a record is loaded. A new address still means the same
 * file, so its data is kept.
 */
const sameFile = { ...freshErrors, keepsData: true }

/** The file's text. */
export const useFileContent = fetchState(storedFile(fetchFileContent), sameFile)

/** The file's length in bytes. */
export const useFileContentLength = fetchState(
  storedFile(async (file) => mapRight(await fetchFileContentLength(file), readFileLength)),
  { start: 0, ...screenErrors },
)

/** True once the file is known to exist. It requests only the first byte, because the file may be a whole video. */
export const useIsFileStored = fetchState(
  storedFile(async (file) =>
    mapRight(await fetchFileContentLength(file), ({ body }) => {
      // Some servers send the whole file anyway.
      void body?.cancel()
      return true
    }),
  ),
  sameFile,
)

/** The text between two byte positions, split into lines. */
export const useFilePartialContent = fetchState(
  storedFile(async (part: Parameters<typeof fetchFilePartialContent>[0]) =>
    mapRight(await fetchFilePartialContent(part), (text) => text.split('\n')),
  ),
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

/** Saves the file's text under a name that the member chooses. */
export function useDownloadFile() {
  const { isLoading, error, mutate } = useFileToSave()
  return { isDownloading: isLoading, error, downloadFile: mutate }
}
