import type { ComponentType } from 'react'

export interface GalleryPage {
  name: string
  load(): Promise<{ default: ComponentType }>
}

// Every file `NAME.gallery.tsx` is a page, and its default export is the component. Pages load separately, so a broken
// one does not affect the others.
const files = import.meta.glob<{ default: ComponentType }>('../**/*.gallery.tsx')

/** The overview, which is first in the list. */
export const FIRST_PAGE = 'kit'

const placeOf = ({ name }: GalleryPage): string => (name === FIRST_PAGE ? '' : name)

export const pages: readonly GalleryPage[] = Object.entries(files)
  .map(([path, load]) => ({ name: nameOf(path), load }))
  .toSorted((a, b) => placeOf(a).localeCompare(placeOf(b)))

/** Finds a page by its full name or by the end of it: `corelib/button`, or just `button`. */
export function findPage(name: string): GalleryPage | undefined {
  return pages.find((page) => page.name === name) ?? pages.find((page) => page.name.endsWith(`/${name}`))
}

/** Shortens `icons/icons.gallery.tsx` to `icons`. */
function nameOf(path: string): string {
  const name = path.replace(/^(\.\.?\/)+/, '').replace(/\.gallery\.tsx$/, '')
  return name.replace(/(^|\/)([^/]+)\/\2$/, '$1$2')
}
