import { expect, test, vi } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'
import { providers } from '../testing/installed-builds.ts'

test('of a hundred tracks, only those near the window and the linked one load their builds', async () => {
  const { studio, open } = await startScreenTest()
  const reach = new Map<Element, () => void>()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      tell: (entries: { isIntersecting: boolean }[]) => void
      constructor(tell: typeof this.tell) {
        this.tell = tell
      }
      observe = (element: Element) => reach.set(element, () => this.tell([{ isIntersecting: true }]))
      disconnect() {}
    },
  )
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const tracks = Array.from({ length: 100 }, (_, at) =>
    nightly.track(`Track ${at + 100}`, comet.build({ name: `Build ${at + 100}` })),
  )
  const page = await open(channels, {
    as: ada,
    at: `/games/${comet.id}/channels/distribution/${nightly.id}?trackId=${tracks[90]!.id}`,
    providers,
  })
  await page.sees('Build 100')
  await page.sees('Build 190')
  // The other cards show their names, so that the browser's search finds them.
  await page.sees('Track 199')
  const shown = () => [...document.body.textContent.matchAll(/Build:Build (\d+)/g)].map(([, name]) => name)
  expect(shown().length).toBeLessThan(50)
  expect(shown()).not.toContain('199')

  const last = [...reach].find(([place]) => place.textContent === 'Track 199')!
  last[1]()
  await page.sees('Build 199')
  expect(shown()).not.toContain('198')
})
