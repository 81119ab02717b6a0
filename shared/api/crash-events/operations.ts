/*
 * Declares the calls that list, read, update and search single crashes, and those for crash
 * grouping and sample crashes. Parameters named in a path template fill the path, and `rest`
 * passes on the others as query or body. Where the backend's field names differ from the callers',
 * a function written out by hand translates them. Replies are checked by the codecs of
 * `records.ts`, except where `anything` or plain text is enough.
 */
import { anything, text } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import {
  AffectedUserByEventResponseCodec,
  CrashByGuidCodec,
  CrashEventCodec,
  CrashEventFilesCodec,
  CrashGroupingCodec,
  EventListResponseCodec,
} from './records.ts'
import type { CrashAdditionalInfo, CrashGrouping } from './records.ts'

const NAMESPACE = 'crashreporter/namespaces/{namespace}'
const GAME = `${NAMESPACE}/games/{gameId}`
const EVENT = `${GAME}/issues/{issueId}/events/{eventId}`
/**
 * Same event as in `EVENT`, but addressed through its game version, so callers must know
 * `gameVersionId` as well.
 */
const EVENT_OF_VERSION = `${GAME}/versions/{gameVersionId}/issues/{issueId}/events/{eventId}`

/**
 * The names go into the query as they are spelled here, so renaming a field changes the request.
 */
export interface CrashEventFilter {
  gameId?: string
  gameVersionId?: string
  limit?: number
  offset?: number
  platform?: string
  search?: string
  /** ISO 8601 in UTC, with milliseconds. */
  startTime?: string
  endTime?: string
  playtestId?: string
}

export const fetchNamespaceEventList = operation(`GET ${NAMESPACE}/events`, EventListResponseCodec, {
  // The names become one parameter: `['a', 'b']` is sent as `a,b`. An empty array turns into
  // `undefined`, which drops the parameter instead of sending an empty one.
  query: ({ machineNames, ...filter }: CrashEventFilter & { machineNames?: string[] }) => ({
    machineNames: machineNames?.length ? machineNames.join(',') : undefined,
    ...filter,
  }),
})

/**
 * `gameId` is omitted from the filter because the path already takes it.
 */
export const fetchIssueEventList = operation(`GET ${GAME}/issues/{issueId}/events`, EventListResponseCodec, {
  query: rest<Omit<CrashEventFilter, 'gameId'>>(),
})

export const fetchCrashEvent = operation(`GET ${EVENT_OF_VERSION}`, CrashEventCodec)
export const fetchCrashEventFiles = operation(`GET ${EVENT}/files`, CrashEventFilesCodec)

/** The DxDiag report of the machine's graphics and sound. */
export const fetchDxDiagDump = operation(`GET ${EVENT}/dxdiagdump`, text)

export const updateCrashEvent = operation(`PATCH ${EVENT_OF_VERSION}`, anything, {
  // Picks the two fields by name, which keeps the ids of the path out of the body. One that is not
  // given stays `undefined` and is missing from the JSON.
  body: ({ seen, comment }: { seen?: boolean; comment?: string }) => ({ seen, comment }),
})

export interface EventSearch {
  limit?: number
  offset?: number
  text?: string
  cpu?: string
  gpu?: string
  memoryStart?: number
  memoryEnd?: number
  dateStart?: string
  dateEnd?: string
  additionalInfos?: CrashAdditionalInfo[]
  platforms?: string[]
  gameIds?: string[]
  gameVersionIds?: string[]
  userIds?: string[]
  computerName?: string
}

export const searchEvent = operation(`POST ${NAMESPACE}/event/search`, EventListResponseCodec, {
  // A new search field must be added here as well as to `EventSearch`, or it is silently not sent.
  // Some names change in number too: `platforms` becomes `platform` and `gameIds` becomes
  // `game_id`, though both remain arrays.
  body: (search: EventSearch) => ({
    limit: search.limit,
    offset: search.offset,
    text: search.text,
    cpu: search.cpu,
    gpu: search.gpu,
    memory_start: search.memoryStart,
    memory_end: search.memoryEnd,
    date_start: search.dateStart,
    date_end: search.dateEnd,
    additional_infos: search.additionalInfos,
    platform: search.platforms,
    game_id: search.gameIds,
    game_version_id: search.gameVersionIds,
    user_ids: search.userIds,
    computer_name: search.computerName,
  }),
})

/**
 * This path has no `{gameId}`, so the filter's `gameId` ends up in the query.
 */
export const fetchAffectedUserByEventList = operation(
  `GET ${NAMESPACE}/events/users`,
  AffectedUserByEventResponseCodec,
  { query: rest<CrashEventFilter>() },
)

/**
 * The reply holds the game, version, issue and event ids, which together with the namespace are
 * what `fetchCrashEvent` needs.
 */
export const fetchCrashByGuid = operation(`GET ${NAMESPACE}/events/{crashGUID}`, CrashByGuidCodec)

export const fetchCrashGrouping = operation(`GET ${GAME}/crashgrouping`, CrashGroupingCodec)
export const updateCrashGrouping = operation(`POST ${GAME}/crashgrouping`, anything, {
  body: rest<CrashGrouping>(),
})

/** Creates a sample crash for a build. Its issue appears after a while. */
export const sendSampleEvent = operation(`POST ${NAMESPACE}/events/sample`, anything, {
  body: ({ buildId, gameId, gameVersionId }: { buildId: string; gameId: string; gameVersionId: string }) => ({
    build_id: buildId,
    game_id: gameId,
    game_version_id: gameVersionId,
  }),
})
