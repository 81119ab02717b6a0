import { defineConfig } from 'vitest/config'

import { PATIENCE_MS } from './test/patience.ts'

const shared = {
  isolate: false,
  // A busy machine may be ten times slower than a quiet one, so the limits are only there to end tests that hang.
  testTimeout: 300_000,
  hookTimeout: 300_000,
  expect: { poll: { timeout: PATIENCE_MS } },
  setupFiles: ['test/wait-patiently.ts'],
}

/** Errors of page code that still runs after its test has ended. In a real page, such code would end with the page. */
const PAGE_IS_GONE = [
  'NO_IPC_RENDERER',
  'The hub of this test has ended',
  'This page was reloaded or closed: connect to the new one',
]

export default defineConfig({
  test: {
    onUnhandledError: ({ message }) => !PAGE_IS_GONE.includes(message),
    // The hub's logs are printed only for tests that fail.
    silent: 'passed-only',
    projects: [
      {
        test: {
          ...shared,
          name: 'main',
          environment: 'node',
          include: ['{main,shared,worker,studio,scripts,test}/**/*.test.ts'],
        },
      },
      {
        test: {
          ...shared,
          name: 'page',
          environment: 'happy-dom',
          setupFiles: [...shared.setupFiles, 'test/page-console.ts'],
          include: ['renderer/**/*.test.{ts,tsx}'],
          css: { modules: { classNameStrategy: 'scoped' } },
        },
      },
    ],
  },
})
