/** The queries of card lists, and how installed builds match them. */
import type { ReferenceUsage } from '../../../shared/installers/control-reference.ts'
import type { ControlRefPair } from './ref-pair.ts'

export type CardListRequestQuery =
  | { query: 'byTrackIds' | 'byInstalledBuildAutomation'; gameId: string; trackIds: readonly string[] }
  | { query: 'byBuildIds' | 'byInstalledBuild'; gameId: string; buildIds: readonly string[] }

export const idsOf = (query: CardListRequestQuery) => ('trackIds' in query ? query.trackIds : query.buildIds)

/** Ignores the order of the ids and duplicates. */
function equal(a: CardListRequestQuery, b: CardListRequestQuery): boolean {
  const [ids, others] = [new Set(idsOf(a)), new Set(idsOf(b))]
  const hasSameIds = ids.size === others.size && [...ids].every((id) => others.has(id))
  return a.gameId === b.gameId && a.query === b.query && hasSameIds
}

export const CardListRequestQueryHelper = { equal }

export interface QueryKind {
  keyPrefix: string
  /** The id of the query that this pair matches, or null. */
  idOf(pair: ControlRefPair): string | null
  markOf(pair: ControlRefPair): string
  /** For background workers: matches builds of all games, but none that is being removed. */
  isForWorkers?: true
  /** Matches everything on disk. During an update that includes the previous build. */
  hasReplaced?: true
}

const trackOf = ({ reference: { referenceUsage: usage } }: ControlRefPair) =>
  usage.type === 'track' ? usage.trackId : null
const buildOf = ({ binding }: ControlRefPair) => binding.criteria.buildId
const controlOf = ({ binding }: ControlRefPair) => binding.controlId

export const QUERY_KINDS: Record<CardListRequestQuery['query'], QueryKind> = {
  byTrackIds: { keyPrefix: 'subscription', idOf: trackOf, markOf: controlOf },
  byInstalledBuildAutomation: {
    keyPrefix: 'subscription',
    idOf: trackOf,
    markOf: controlOf,
    isForWorkers: true,
  },
  byBuildIds: {
    keyPrefix: 'individualbuild',
    idOf: (pair) => (trackOf(pair) === null ? buildOf(pair) : null),
    markOf: controlOf,
  },
  byInstalledBuild: {
    keyPrefix: 'build',
    idOf: buildOf,
    markOf: ({ reference }) => reference.id,
    hasReplaced: true,
  },
}

/** For a card without an installed build. */
export const usageOfCard = (query: CardListRequestQuery, id: string): ReferenceUsage =>
  'trackIds' in query ? { type: 'track', trackId: id } : { type: 'individual-build', buildId: id }
