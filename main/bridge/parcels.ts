import { addEntry, isContainer } from '../../shared/bridge/portions.ts'
import type { Container } from '../../shared/bridge/portions.ts'
import type { Page } from '../shell/shell.ts'

interface Portion {
  parcel: string
  path: readonly string[]
  entries: unknown
}

interface Parcels {
  add(portion: Portion, from: Page): void
  /** Returns the whole argument and forgets it. */
  take(parcel: string, from: Page): unknown
}

/** Collects arguments that arrive in portions, until the request that they belong to takes them. */
export function makeParcels(): Parcels {
  const parcelsByPage = new WeakMap<Page, Map<string, Container>>()

  function parcelsOf(page: Page): Map<string, Container> {
    const known = parcelsByPage.get(page)
    if (known) return known
    const parcels = new Map<string, Container>()
    parcelsByPage.set(page, parcels)
    // When the page reloads, the requests of its old document never come.
    const stop = page.onGone(() => {
      stop()
      parcelsByPage.delete(page)
    })
    return parcels
  }

  return {
    add({ parcel, path, entries }, from) {
      if (!isContainer(entries)) throw new Error('A portion of an argument has no entries')
      const parcels = parcelsOf(from)
      const argument = parcels.get(parcel)
      if (!argument) return void parcels.set(parcel, entries)
      const container = path.reduce(enter, argument)
      for (const key of Object.keys(entries))
        addEntry(container, key, (entries as Record<string, unknown>)[key])
    },
    take(parcel, from) {
      const parcels = parcelsOf(from)
      const argument = parcels.get(parcel)
      parcels.delete(parcel)
      return argument
    },
  }
}

function enter(container: Container, key: string): Container {
  const inner = Object.hasOwn(container, key) && (container as Record<string, unknown>)[key]
  if (!isContainer(inner)) throw new Error('A portion of an argument belongs to an unknown part of it')
  return inner
}
