import type { PageShell } from '../../shared/bridge/page-shell.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { SessionWithClientId } from '../../shared/session/session.ts'

export interface StudioMember {
  userId: string
  namespace: string
  displayName: string
  roles: string[]
}

export interface PageStudio {
  baseUrl: string
  hubVars: Record<string, string>
  world: {
    member(name: string, role?: 'admin' | 'developer' | 'qa' | 'user' | 'guest'): StudioMember
  }
  requests: { method: string; path: string; status?: number }[]
  faults: {
    next(requests: string, fault: { status?: number; body?: unknown; delayMs?: number }, times?: number): void
  }
  signIn(member?: StudioMember): SessionWithClientId
  stop(): Promise<void>
}

export interface PageHub {
  shell: {
    /** The `window.hubShell` of the page on show. */
    connectPage(): PageShell
  }
  /** Quits, and starts again over the same files. */
  restart(): Promise<void>
  stop(): Promise<void>
}

export interface ManualClock extends Clock {
  advance(ms: number): Promise<void>
}

export function startStudio(options?: { clock?: Clock }): Promise<PageStudio>
export function startTestHub(options?: { studio?: { buildVars: Record<string, string> } }): Promise<PageHub>
export function manualClock(start?: number): ManualClock
