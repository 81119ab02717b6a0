/** Lets a test, a benchmark or a developer make the backend fail on purpose. */

export interface Fault {
  /** Replies with this status instead of calling the service. */
  status?: number
  /** The body that goes with `status`. A string is sent as it is, everything else as JSON. */
  body?: unknown
  headers?: Record<string, string>
  delayMs?: number
  /** Replies only after this promise has resolved, for tests without a clock. */
  until?: Promise<unknown>
  /** Simulates a slow connection: all replies arrive at this rate. */
  bytesPerSecond?: number
  /** Breaks the connection instead of replying. */
  drop?: boolean
  /** Announces the whole body, but breaks the connection after this many bytes. */
  cutAfterBytes?: number
  /** Sends this many bytes more than requested. */
  surplusBytes?: number
  /** Changes the first byte of the body. */
  corrupt?: boolean
}

interface Rule {
  matches(request: string): boolean
  fault: Fault
  timesLeft: number
}

export interface Faults {
  /** Applies to the next matching request, or to the next `times` requests. */
  next(requests: string, fault: Fault, times?: number): void
  /** Applies to every matching request until the returned function is called. */
  every(requests: string, fault: Fault): () => void
  clear(): void
}

/**
 * Requests are named like routes, and "*" matches any characters: 'GET /storage/*', '/iam/*' or '*'. If several rules
 * match a request, they are combined, and later ones win.
 */
export function makeFaults(): Faults & { take(method: string, path: string): Fault } {
  let rules: Rule[] = []
  const add = (requests: string, fault: Fault, timesLeft: number) => {
    const rule = { matches: matcherOf(requests), fault, timesLeft }
    rules.push(rule)
    return () => {
      rules = rules.filter((other) => other !== rule)
    }
  }
  return {
    next: (requests, fault, times = 1) => void add(requests, fault, times),
    every: (requests, fault) => add(requests, fault, Infinity),
    clear: () => {
      rules = []
    },
    take(method, path) {
      if (rules.length === 0) return {}
      const matching = rules.filter((rule) => rule.matches(`${method} ${path}`))
      for (const rule of matching) rule.timesLeft--
      rules = rules.filter((rule) => rule.timesLeft > 0)
      return Object.assign({}, ...matching.map((rule) => rule.fault)) as Fault
    },
  }
}

function matcherOf(requests: string): Rule['matches'] {
  const text = requests.startsWith('/') ? `* ${requests}` : requests
  const pattern = text.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*')
  const expression = new RegExp(`^${pattern}$`, 's')
  return (request) => expression.test(request)
}
