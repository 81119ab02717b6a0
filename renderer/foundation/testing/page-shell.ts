import { onTestFinished } from 'vitest'

import type { PageShell } from '../../../shared/bridge/page-shell.ts'

/** Stands in for the desktop shell during one test, and records what the page sends. */
export function installPageShell(answers: Partial<PageShell> = {}) {
  const sent: { name: string; value: unknown }[] = []
  const before = window.hubShell
  window.hubShell = {
    invoke: () => Promise.resolve(null),
    readSync: () => null,
    send: (name, value) => void sent.push({ name, value }),
    on: () => () => {},
    pathForFile: () => Promise.resolve(''),
    ...answers,
  }
  onTestFinished(() => {
    window.hubShell = before
  })
  return sent
}
