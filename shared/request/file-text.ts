/** Reads the text of a file that may be very long, such as a game's log. */

/**
 * The maximum length of a string in the browser. For a longer body, `text()` reads everything and then returns an
 * empty string.
 */
export const LONGEST_TEXT = 2 ** 29 - 24

/** Windows games may write their logs in UTF-16, which is recognised by its byte order mark. */
function encodingOf([first, second]: readonly number[]): string {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  return first === 0xfe && second === 0xff ? 'utf-16be' : 'utf-8'
}

/** Returns null for a file that is too long, and stops reading it. Rejects if the connection breaks. */
export async function readFileText({ headers, body }: Response): Promise<string | null> {
  if (Number(headers.get('content-length')) > LONGEST_TEXT) {
    void body?.cancel()
    return null
  }
  const pieces: string[] = []
  const waiting: Uint8Array[] = []
  const reader = body?.getReader()
  let decoder = new TextDecoder()
  let length = 0
  // Decodes each piece on arrival, because decoding a long log at once would block the page.
  const decode = () => {
    for (const bytes of waiting.splice(0)) pieces.push(decoder.decode(bytes, { stream: true }))
  }
  for (let read = await reader?.read(); read && !read.done; read = await reader?.read()) {
    const isStart = length < 2
    length += read.value.length
    // For a compressed file, the "Content-Length" is smaller than the text.
    if (length > LONGEST_TEXT) {
      void reader?.cancel()
      return null
    }
    waiting.push(read.value)
    // The first two bytes tell the encoding.
    if (length < 2) continue
    if (isStart) decoder = new TextDecoder(encodingOf(waiting.flatMap((bytes) => [...bytes.subarray(0, 2)])))
    decode()
  }
  decode()
  return [...pieces, decoder.decode()].join('')
}
