import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { describeFailedUpdate } from './failed-update.ts'

type Sources = Parameters<typeof describeFailedUpdate>[1]

test.each([
  { name: 'Desktop', wish: true, setting: false, text: 'in track Desktop. Retrying in 10 seconds' },
  { name: 'Desktop', wish: false, setting: true, text: 'in track Desktop. Retrying in 10 seconds' },
  { name: 'Desktop', wish: false, setting: false, text: 'in track Desktop.' },
  { name: null, wish: false, setting: false, text: 'in track.' },
])('members read "Failed to update the build $text"', async ({ name, wish, setting, text }) => {
  const reference = {
    id: 'reference',
    referenceUsage: { type: 'track', trackId: 'desktop' },
    controlId: 'new',
    old: { controlId: 'before' },
  } as const
  const sources = {
    layer: {
      controlBindingTracker: {
        getById: (id: string) => id === 'before' && { criteria: { gameId: 'comet' } },
      },
    },
    stores: { tracks: { getOrFetch: async () => (name ? right({ name }) : left(null)) } },
    getHost: () => ({
      getWishes: () => ({ desktop: { autoDownload: wish } }),
      getSettings: async () => ({ autoUpdateDownloadChannel: setting }),
    }),
  } as unknown as Sources
  expect(await describeFailedUpdate(reference, sources)).toBe(`Failed to update the build ${text}`)
})
