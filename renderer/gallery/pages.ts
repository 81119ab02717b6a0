import type { ComponentType } from 'react'

export interface GalleryPage {
  name: string
  load(): Promise<{ default: ComponentType }>
}

// Every `NAME.gallery.tsx` is a page and exports its component as default. Each loads on its own, so that
// one that fails takes no other with it.
const files = import.meta.glob<{ default: ComponentType }>('../**/*.gallery.tsx')

/** The sheet with everything on it, which comes first. */
export const FIRST_PAGE = 'kit'

const placeOf = ({ name }: GalleryPage): string => (name === FIRST_PAGE ? '' : name)

export const pages: readonly GalleryPage[] = Object.entries(files)
  .map(([path, load]) => ({ name: nameOf(path), load }))
  .toSorted((a, b) => placeOf(a).localeCompare(placeOf(b)))

/** Finds a page by its whole name or by the end of it: `corelib/button`, or just `button`. */
export function findPage(name: string): GalleryPage | undefined {
  return pages.find((page) => page.name === name) ?? pages.find((page) => page.name.endsWith(`/${name}`))
}

/** `icons/icons.gallery.tsx` is just `icons`. */
function nameOf(path: string): string {
  const name = path.replace(/^(\.\.?\/)+/, '').replace(/\.gallery\.tsx$/, '')
  return name.replace(/(^|\/)([^/]+)\/\2$/, '$1$2')
}
