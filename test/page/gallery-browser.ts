import { afterAll, beforeAll, describe } from 'vitest'

import { findBrowser } from '../../main/shell/chromium/find-browser.ts'
import { startGallery } from './gallery.ts'
import type { OpenGalleryPage } from './gallery.ts'

/** Defines tests that need a real layout. They use pages of the gallery in a real browser. */
export function describeInBrowser(title: string, defineTests: (open: OpenGalleryPage) => void): void {
  const executablePath = findBrowser()
  describe.skipIf(!executablePath)(title, () => {
    let gallery: Awaited<ReturnType<typeof startGallery>>
    beforeAll(async () => {
      gallery = await startGallery(executablePath!)
    })
    afterAll(() => gallery?.stop())
    defineTests((name, size) => gallery.open(name, size))
  })
}
