import { defineConfig } from 'vitest/config'

import { PATIENCE_MS } from './test/patience.ts'

const shared = {
  isolate: false,
  // A busy machine may be ten times slower than a quiet one: the limits only catch what hangs.
  testTimeout: 300_000,
  hookTimeout: 300_000,
  expect: { poll: { timeout: PATIENCE_MS } },
  setupFiles: ['test/wait-patiently.ts'],
}

/** What code of a page says that goes on after its test. A real page takes such code with it when it goes. */
const PAGE_IS_GONE = ['NO_IPC_RENDERER', 'The hub of this test has ended']

export default defineConfig({
  test: {
    onUnhandledError: ({ message }) => !PAGE_IS_GONE.includes(message),
    // What the hub logs tells something only where a test has failed.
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
