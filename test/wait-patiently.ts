/** Runs before every test file. By default `vi.waitFor` gives up after a second, and no setting changes that. */
import { vi } from 'vitest'

import { PATIENCE_MS } from './patience.ts'

type Options = Parameters<typeof vi.waitFor>[1]

const patiently = (options: Options) => ({
  timeout: PATIENCE_MS,
  ...(typeof options === 'number' ? { timeout: options } : options),
})

const { waitFor, waitUntil } = vi
vi.waitFor = (check, options) => waitFor(check, patiently(options))
vi.waitUntil = (check, options) => waitUntil(check, patiently(options))
