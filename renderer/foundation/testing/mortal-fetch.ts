/** Never settles: a closed page gets no more answers. */
export const never = new Promise<never>(() => {})

/** Closes the page at the request with this number. `isSent` says whether the studio still receives it. */
export interface PageEnd {
  atRequest: number
  isSent: boolean
}

/** For tests of what a page leaves behind when it reloads in the middle of its work. */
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
