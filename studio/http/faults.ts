/** Trouble on demand: what a test, a benchmark or a curious developer wants the backend to do wrong. */

export interface Fault {
  /** Answers with this status instead of asking the service. */
  status?: number
  /** The body that goes with `status`: a text as it is, anything else as JSON. */
  body?: unknown
  headers?: Record<string, string>
  delayMs?: number
  /** A slow service without a clock: nothing is answered before this has come true. */
  until?: Promise<unknown>
  /** A slow line: every answer that is under way comes at this rate. */
  bytesPerSecond?: number
  /** Breaks the connection before anything is answered. */
  drop?: boolean
  /** Announces the whole body, sends only its beginning and breaks the connection. */
  cutAfterBytes?: number
  /** Sends more than was asked for. */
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
  /** Applies to the next matching request, or to the next few. */
  next(requests: string, fault: Fault, times?: number): void
  /** Applies to every matching request until it is stopped. */
  every(requests: string, fault: Fault): () => void
  clear(): void
}

/**
 * Requests are named like routes, with "*" for any run of characters: 'GET /storage/*', '/iam/*' or '*'.
 * All rules that match a request apply together, later ones first.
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
