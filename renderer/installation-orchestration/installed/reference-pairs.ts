/** The references joined with the records of the builds that they name. */
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import { NOBODY } from '../engine/references.ts'
import type { QueryKind } from './card-queries.ts'
import type { InstalledMirrors } from './mirrors.ts'
import type { ControlRefPair } from './ref-pair.ts'

const isSamePair = (a: ControlRefPair, b: ControlRefPair): boolean =>
  a.reference === b.reference &&
  a.binding === b.binding &&
  a.oldBinding === b.oldBinding &&
  a.smartBuildBinding === b.smartBuildBinding &&
  a.oldSmartBuildBinding === b.oldSmartBuildBinding

function join(reference: ControlReference, mirrors: InstalledMirrors): ControlRefPair | null {
  const { controlBindingTracker: bindings, smartBuildControlBindingTracker: smartBindings } = mirrors
  const oldId = reference.old.controlId ?? ''
  const isGoing = reference.controlId === NOBODY
  const [shownId, beforeId] = isGoing ? [oldId, ''] : [reference.controlId, oldId]
  const binding = bindings.getById(shownId)
  if (!binding) return null
  return {
    reference,
    binding,
    isGoing,
    oldBinding: bindings.getById(beforeId),
    smartBuildBinding: smartBindings.getById(shownId),
    oldSmartBuildBinding: smartBindings.getById(beforeId),
  }
}

export type PairIndex = ReadonlyMap<string, ControlRefPair>

export const placeOf = ({ isForWorkers }: QueryKind, gameId: string, id: string): string =>
  isForWorkers ? id : `${gameId} ${id}`

/**
 * Of two pairs with one id the later one of the store counts, but a build that is going only shows where no other
 * serves.
 */
function makeIndex(pairs: Iterable<ControlRefPair>, kind: QueryKind): PairIndex {
  const index = new Map<string, ControlRefPair>()
  for (const pair of pairs) {
    const id = kind.idOf(pair)
    if (id === null) continue
    const place = placeOf(kind, pair.binding.criteria.gameId, id)
    const isHidden = pair.isGoing && (kind.isForWorkers || index.has(place))
    if (!isHidden) index.set(place, pair)
  }
  return index
}

/** Joins the stores once for each change, however many lists are open, and keeps every pair that has not changed. */
export function makeReferencePairs(mirrors: InstalledMirrors) {
  let pairs = new Map<string, ControlRefPair>()
  let indexes = new Map<QueryKind, PairIndex>()
  return {
    update(): void {
      const next = new Map<string, ControlRefPair>()
      for (const [id, reference] of mirrors.controlReferenceTracker.data ?? []) {
        const pair = join(reference, mirrors)
        const known = pairs.get(id)
        if (pair) next.set(id, known && isSamePair(known, pair) ? known : pair)
      }
      pairs = next
      indexes = new Map()
    },
    indexOf(kind: QueryKind): PairIndex {
      const index = indexes.get(kind) ?? makeIndex(pairs.values(), kind)
      indexes.set(kind, index)
      return index
    },
  }
}
