/** The page is gone: nothing that it still waits for ever comes. */
export const never = new Promise<never>(() => {})

/** Ends its page with the request of that number, which the studio gets or does not. */
export interface PageEnd {
  atRequest: number
  isSent: boolean
}

/** For tests of what a page leaves behind that reloads in the middle. */
export function makeMortalFetch(end: PageEnd) {
  const hasEnded = Promise.withResolvers<string>()
  let requests = 0
  const send: typeof fetch = async (address, options) => {
    requests++
    if (requests < end.atRequest) return fetch(address, options)
    if (requests === end.atRequest) {
      if (end.isSent) await fetch(address, options)
      hasEnded.resolve(`${options?.method} ${new URL(address as string).pathname}`)
    }
    return never
  }
  return { send, hasEnded: hasEnded.promise }
}
