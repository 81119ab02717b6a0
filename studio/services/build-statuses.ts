/** The statuses for a game's builds: the built-in ones and those that members have created. */
import { list, optional, record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import type { BuildStatus } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

const statuses = '/profiling/namespaces/{namespace}/games/{gameId}/build-statuses'

const builtIn: BuildStatus[] = [
  ['tbd', 'Not set', '#6B7280'],
  ['unverified', 'Unverified', '#2563EB'],
  ['doNotUse', 'Do not use', '#7F1D1D'],
  ['notStable', 'Not stable', '#A61D24'],
  ['stableWithNote', 'Stable with a note', '#B45309'],
  ['stable', 'Stable', '#15803D'],
].map(([key = '', name = '', colour = '']) => ({ id: key, cli_option: key, name, colour, is_default: true }))

const customStatusesOf = perWorld(() => new Map<string, BuildStatus[]>())

const customOf = (world: World, gameId: string) => customStatusesOf(world).get(gameId) ?? []

export const buildStatusesOf = (world: World, gameId: string): BuildStatus[] => [
  ...builtIn,
  ...customOf(world, gameId),
]

const StatusCodec = record({ name: text, colour: optional(text), cli_option: optional(text) })

export const buildStatuses = defineService('build-statuses', {
  [`GET ${statuses}`]: (call) => ({ data: buildStatusesOf(call.world, gameOf(call).id) }),
  [`POST ${statuses}`]: onlyFor(contributors, (call) => add(call, bodyOf(call, StatusCodec))),
  [`POST ${statuses}/import`]: onlyFor(contributors, (call) => {
    const { data } = bodyOf(call, record({ data: list(StatusCodec) }))
    return { data: data.map((status) => add(call, status)) }
  }),
  [`PATCH ${statuses}/{statusId}`]: onlyFor(contributors, (call) => {
    const { name, colour, cli_option } = bodyOf(
      call,
      record({ name: optional(text), colour: optional(text), cli_option: optional(text) }),
    )
    const changes = { ...(name && { name }), ...(colour && { colour }), ...(cli_option && { cli_option }) }
    Object.assign(customStatus(call), changes)
  }),
  [`DELETE ${statuses}/{statusId}`]: onlyFor(contributors, (call) => {
    const status = customStatus(call)
    customStatusesOf(call.world).set(
      call.path.gameId,
      customOf(call.world, call.path.gameId).filter((other) => other !== status),
    )
  }),
})

interface NewStatus {
  name: string
  colour?: string
  cli_option?: string
}

function add(call: Call<'namespace' | 'gameId'>, status: NewStatus): BuildStatus {
  const { id } = gameOf(call)
  const { name, cli_option = name } = status
  if (buildStatusesOf(call.world, id).some((other) => other.cli_option === cli_option)) {
    return refuse(409, errorCodes.conflict, 'the status already exists')
  }
  return addBuildStatus(call.world, id, status)
}

/** `addBuildStatus(world, comet.id, { name: 'QA passed', colour: '#15803D' })` */
export function addBuildStatus(
  world: World,
  gameId: string,
  { name, colour = '#6B7280', cli_option = name }: NewStatus,
): BuildStatus {
  const status = { id: world.newId(`build status ${name}`), name, colour, cli_option, is_default: false }
  customStatusesOf(world).set(gameId, [...customOf(world, gameId), status])
  return status
}

const customStatus = (call: Call<'namespace' | 'gameId' | 'statusId'>): BuildStatus =>
  existing(
    customOf(call.world, gameOf(call).id).find(({ id }) => id === call.path.statusId),
    'build status',
  )
