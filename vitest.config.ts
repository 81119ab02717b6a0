import { defineConfig } from 'vitest/config'

const shared = { isolate: false, testTimeout: 20_000, hookTimeout: 30_000 }

export default defineConfig({
  test: {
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
          include: ['renderer/**/*.test.{ts,tsx}'],
          css: { modules: { classNameStrategy: 'scoped' } },
        },
      },
    ],
  },
})
