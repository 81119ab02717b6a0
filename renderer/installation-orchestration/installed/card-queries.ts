/** What a list of cards asks for, and how an installed build answers it. */
import type { ReferenceUsage } from '../../../shared/installers/control-reference.ts'
import type { ControlRefPair } from './ref-pair.ts'

export type CardListRequestQuery =
  | { query: 'byTrackIds' | 'byInstalledBuildAutomation'; gameId: string; trackIds: readonly string[] }
  | { query: 'byBuildIds' | 'byInstalledBuild'; gameId: string; buildIds: readonly string[] }

export const idsOf = (query: CardListRequestQuery) => ('trackIds' in query ? query.trackIds : query.buildIds)

/** Neither the order of the ids nor their number counts. */
function equal(a: CardListRequestQuery, b: CardListRequestQuery): boolean {
  const [ids, others] = [new Set(idsOf(a)), new Set(idsOf(b))]
  const hasSameIds = ids.size === others.size && [...ids].every((id) => others.has(id))
  return a.gameId === b.gameId && a.query === b.query && hasSameIds
}

export const CardListRequestQueryHelper = { equal }

export interface QueryKind {
  keyPrefix: string
  /** The id under which the pair answers the query, or null when it does not. */
  idOf(pair: ControlRefPair): string | null
  markOf(pair: ControlRefPair): string
  /** Asks for builds to work with, of whichever game is open. A build that is being removed is none. */
  isForWorkers?: true
  /** Asks for all that lies on the disk: in the middle of an update, that is the build before as well. */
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

/** For a card that no installed build serves. */
export const usageOfCard = (query: CardListRequestQuery, id: string): ReferenceUsage =>
  'trackIds' in query ? { type: 'track', trackId: id } : { type: 'individual-build', buildId: id }
