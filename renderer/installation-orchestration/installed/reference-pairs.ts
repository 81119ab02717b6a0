/** Joins the references with the records of their builds. */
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

/** During an update there are two pairs: one for the new build and one for the previous one. */
function join(reference: ControlReference, mirrors: InstalledMirrors): ControlRefPair[] {
  const { controlBindingTracker: bindings, smartBuildControlBindingTracker: smartBindings } = mirrors
  const oldId = reference.old.controlId ?? ''
  const isGoing = reference.controlId === NOBODY
  const before = { shownId: oldId, beforeId: '', isReplaced: !isGoing }
  const named = isGoing
    ? [before]
    : [{ shownId: reference.controlId, beforeId: oldId, isReplaced: false }, before]
  return named.flatMap(({ shownId, beforeId, isReplaced }) => {
    const binding = bindings.getById(shownId)
    if (!binding) return []
    return {
      reference,
      binding,
      isGoing,
      isReplaced,
      oldBinding: bindings.getById(beforeId),
      smartBuildBinding: smartBindings.getById(shownId),
      oldSmartBuildBinding: smartBindings.getById(beforeId),
    }
  })
}

export type PairIndex = ReadonlyMap<string, ControlRefPair>

export const placeOf = ({ isForWorkers }: QueryKind, gameId: string, id: string): string =>
  isForWorkers ? id : `${gameId} ${id}`

/**
 * If two pairs have the same id, the later one counts. But a build that is being removed or replaced only shows if
 * there is no other.
 */
function makeIndex(pairs: Iterable<ControlRefPair>, kind: QueryKind): PairIndex {
  const index = new Map<string, ControlRefPair>()
  for (const pair of pairs) {
    const id = kind.idOf(pair)
    if (id === null || (pair.isReplaced && !kind.hasReplaced) || (pair.isGoing && kind.isForWorkers)) continue
    const place = placeOf(kind, pair.binding.criteria.gameId, id)
    const isLeaving = pair.isGoing || pair.isReplaced
    if (!isLeaving || !index.has(place)) index.set(place, pair)
  }
  return index
}

/** Joins the stores once for each change, no matter how many lists are open. Unchanged pairs stay the same objects. */
export function makeReferencePairs(mirrors: InstalledMirrors) {
  let pairs = new Map<string, ControlRefPair>()
  let indexes = new Map<QueryKind, PairIndex>()
  return {
    update(): void {
      const next = new Map<string, ControlRefPair>()
      for (const [id, reference] of mirrors.controlReferenceTracker.data ?? []) {
        for (const pair of join(reference, mirrors)) {
          const place = `${id} ${pair.binding.controlId}`
          const known = pairs.get(place)
          next.set(place, known && isSamePair(known, pair) ? known : pair)
        }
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
