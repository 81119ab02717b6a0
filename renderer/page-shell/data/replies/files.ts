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
 * Reads end with the component that has asked. A record leaves the address of a file empty that was never stored:
 * that one is missing, and no fault of the network.
 */
const storedFile =
  <File extends StoredFile, T>(read: (file: File) => Promise<Fetched<T>>) =>
  async ({ apiAsyncParam, ...file }: Omit<File, 'signal'> & Caller) =>
    file.fileUrl === ''
      ? left(neverStored)
      : read({ ...file, signal: apiAsyncParam.getAbortControllerSignal() } as unknown as File)

/** Each read of a record signs the addresses of its files again. They are the same files. */
const sameFile = { ...freshErrors, keepsData: true }

/** As text. */
export const useFileContent = fetchState(storedFile(fetchFileContent), sameFile)

/** In bytes. */
export const useFileContentLength = fetchState(
  storedFile(async (file) => mapRight(await fetchFileContentLength(file), readFileLength)),
  { start: 0, ...screenErrors },
)

/** True once it is certain. Its first byte tells as much as a whole video. */
export const useIsFileStored = fetchState(
  storedFile(async (file) =>
    mapRight(await fetchFileContentLength(file), ({ body }) => {
      // Some servers send all of it.
      void body?.cancel()
      return true
    }),
  ),
  sameFile,
)

/** The lines between two bytes. */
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

/** Offers the file's text to the member under a name of its own. */
export function useDownloadFile() {
  const { isLoading, error, mutate } = useFileToSave()
  return { isDownloading: isLoading, error, downloadFile: mutate }
}
