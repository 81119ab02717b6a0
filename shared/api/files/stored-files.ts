/**
 * Reads stored files from the complete addresses that records carry. Such an address opens its file by itself
 * and may lie with an outside host, so it never gets the member's token.
 */
import { fetchFileGuard, fetchGuardNonJSON } from '../../request/guards.ts'
import type { Fetched } from '../../request/guards.ts'

interface StoredFile {
  fileUrl: string
}

const rangeOf = (byteStart: number, byteEnd: number) => ({
  headers: { Range: `bytes=${byteStart}-${byteEnd}` },
})

export const fetchFileContent = ({ fileUrl }: StoredFile): Promise<Fetched<string>> =>
  fetchFileGuard(() => fetch(fileUrl))

/** The reply to a request for one byte: give it to `readFileLength`. */
export const fetchFileContentLength = ({ fileUrl }: StoredFile): Promise<Fetched<Response>> =>
  fetchGuardNonJSON(() => fetch(fileUrl, rangeOf(0, 0)))

/** The length that the server states behind a range; 0 when it states none. */
export const readFileLength = ({ headers }: Response): number =>
  Number(headers.get('content-range')?.split('/').at(-1)) || 0

/** Both ends are included. */
export const fetchFilePartialContent = ({
  fileUrl,
  byteStart,
  byteEnd,
}: StoredFile & { byteStart: number; byteEnd: number }): Promise<Fetched<string>> =>
  fetchFileGuard(() => fetch(fileUrl, rangeOf(byteStart, byteEnd)))
