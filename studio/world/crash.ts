/*
 * Builds one crash issue with a fixed callstack and an open, unlinked state, and returns it
 * without storing it; the caller adds it to the world. Events are generated from the world's
 * members unless the options bring their own.
 */
import type { CrashOptions } from './builders.ts'
import { noTicket, openIssue } from './issue-state.ts'
import type { Crash, CrashEventRow, Game } from './rows.ts'
import type { World } from './world.ts'

/** Creates a crash issue with events of several members, a few each day. */
export function newCrash(
  world: World,
  game: Game,
  message: string,
  { build, times = 1, playtestId, ...options }: CrashOptions,
): Crash {
  // Spreading `options` last lets a caller replace any field, such as the status or the callstack.
  return {
    issueId: world.newId(`crash ${game.name} ${message}`),
    gameId: game.id,
    message,
    type: 'Crash',
    callstack: [
      { function: 'Scene::Draw', location: 'Source/Render/Scene.cpp', line_number: 214 },
      { function: 'Game::Tick', location: 'Source/Core/Game.cpp', line_number: 88 },
      { function: 'main', location: 'Source/Core/Main.cpp', line_number: 12 },
    ].map((frame) => ({ ...frame, module: `${game.name}.exe`, is_ignored: false })),
    events: options.events ?? eventsOfMembers(world, { buildId: build.id, playtestId }, times),
    status: openIssue(),
    ticket: noTicket(),
    ...options,
  }
}

function eventsOfMembers(
  world: World,
  { buildId, playtestId }: { buildId: string; playtestId: string | undefined },
  times: number,
): CrashEventRow[] {
  // Members take turns: with three of them, the fourth event is the first member's again. Events
  // lie six hours apart, newest first, so the fifth is one day old. Without members, the user id
  // stays empty.
  return Array.from({ length: times }, (_, at) => {
    const member = world.members[at % Math.max(1, world.members.length)]
    return {
      id: world.newId('crash event'),
      userId: member?.userId ?? '',
      computerName: `WORKSTATION-${String(at + 1).padStart(2, '0')}`,
      time: world.time(at / 4),
      seen: false,
      comment: '',
      buildId,
      ...(playtestId !== undefined && { playtestId }),
    }
  })
}
