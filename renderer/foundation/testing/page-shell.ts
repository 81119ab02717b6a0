import { onTestFinished } from 'vitest'

import type { PageShell } from '../../../shared/bridge/page-shell.ts'

/** Replaces the desktop shell during one test. */
export function installPageShell(answers: Partial<PageShell> = {}) {
  const sent: { name: string; value: unknown }[] = []
  const listeners = new Map<string, Set<(value: unknown) => void>>()
  const before = window.hubShell
  window.hubShell = {
    invoke: () => Promise.resolve(null),
    readSync: () => null,
    send: (name, value) => void sent.push({ name, value }),
    on(name, listener) {
      const ofName = listeners.get(name) ?? new Set()
      listeners.set(name, ofName.add(listener))
      return () => void ofName.delete(listener)
    },
    pathForFile: () => Promise.resolve(''),
    ...answers,
  }
  onTestFinished(() => {
    window.hubShell = before
  })
  return {
    /** What the page has sent so far. */
    sent,
    /** Delivers a message from the main process, in its serialised form. */
    deliver: (name: string, value: unknown) => listeners.get(name)?.forEach((listener) => listener(value)),
    listenerCount: (name: string) => listeners.get(name)?.size ?? 0,
  }
}
