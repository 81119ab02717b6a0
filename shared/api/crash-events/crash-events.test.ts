/*
 * Runs the crash operations against a simulated world and compares the requests, replies and
 * changes they cause with expected ones. The world is filled first, and the expected paths and ids
 * are then derived from its rows, so no id is written by hand. Separate tables check which fields
 * the crash codecs require and how a machine is labelled in lists.
 */
import { describe, expect, test } from 'vitest'

import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { getComputerMachine } from './computer-machine.ts'
import * as operations from './operations.ts'
import { CrashEventCodec, EventCodec } from './records.ts'

// The cases are keyed by the name of the exported operation. `with` holds the parameters of the
// call, `asks` the method and address expected from them, and `after` looks at the world once the
// call has changed it.
checkOperations('crash-events', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  const comet = world.game('Comet')
  const build = comet.build({ name: 'Friday' })
  // Two events of one issue, on WORKSTATION-01 and WORKSTATION-02. The search for `violation`
  // therefore finds 2, and the filter by the second machine finds `events[1]`.
  const crash = comet.crash('Access violation', { build, times: 2 })
  // A second issue with a single event, the only one with a playtest, so filtering by `friday`
  // gives a total of 1. It also raises the count of WORKSTATION-01 to 2 in the list of affected
  // users, while the other machine stays at 1.
  comet.crash('Out of memory', { build, playtestId: 'friday' })
  // The full crash is expected to carry the id of this session, which belongs to the same build,
  // although the crash was added first.
  const session = addPlaySession(world, build.row, ada)
  const event = crash.events[0]!
  const NAMESPACE = `/crashreporter/namespaces/${namespace}`
  const GAME = `${NAMESPACE}/games/${comet.id}`
  const ISSUE = `${GAME}/issues/${crash.issueId}`
  const EVENT = `${GAME}/versions/${build.row.game_version_id}/issues/${crash.issueId}/events/${event.id}`
  const issue = { namespace, gameId: comet.id, issueId: crash.issueId }
  // The parameter sets grow by one id at a time. Files and the DxDiag report are found without a
  // version, whereas reading or updating the full crash also needs `gameVersionId`.
  const one = { ...issue, eventId: event.id }
  const ofVersion = { ...one, gameVersionId: build.row.game_version_id }
  // The lookup is given the event id without hyphens and in capitals, as `ab-1c` would become
  // `AB1C`, and must still lead back to the event with the ordinary id.
  const guid = event.id.replaceAll('-', '').toUpperCase()
  const search = { limit: 5, offset: 0, text: 'violation' }
  const grouping = {
    line_num: 2,
    rules: [{ message: 'GPU', module: '', platform: '', category: 'GPUCrash' }],
  }
  // In the first request `machineNames` comes before `limit`, although `with` lists it last,
  // because the operation puts it in front of the other filters. Its comma is encoded as `%2C`. In
  // the second request the empty array must leave no trace in the address.
  return {
    fetchNamespaceEventList: [
      {
        with: { namespace, limit: 20, offset: 0, machineNames: ['WORKSTATION-02', 'other'] },
        asks: `GET ${NAMESPACE}/events?machineNames=WORKSTATION-02%2Cother&limit=20&offset=0`,
        reply: {
          data: [{ id: crash.events[1]!.id, build_name: 'Friday', callstack: { is_ignored: false } }],
        },
      },
      {
        with: { namespace, machineNames: [], playtestId: 'friday' },
        asks: `GET ${NAMESPACE}/events?playtestId=friday`,
        reply: { total_data: 1 },
      },
    ],
    fetchIssueEventList: {
      with: { ...issue, limit: 1 },
      asks: `GET ${ISSUE}/events?limit=1`,
      reply: { data: [{ id: event.id }], total_data: 2 },
    },
    fetchCrashEvent: {
      with: ofVersion,
      asks: `GET ${EVENT}`,
      reply: { exception_message: 'Access violation', session_id: session.id },
      mayBeNull: ['additional_info', 'unity_csharp_callstacks', 'unity_java_callstacks'],
    },
    fetchCrashEventFiles: {
      with: one,
      asks: `GET ${ISSUE}/events/${event.id}/files`,
      reply: { files: [{ name: 'game.log' }, { name: 'crash.xml' }, { name: 'crash.dmp' }] },
    },
    fetchDxDiagDump: {
      with: one,
      asks: `GET ${ISSUE}/events/${event.id}/dxdiagdump`,
      reply: expect.stringContaining('WORKSTATION-01') as string,
    },
    updateCrashEvent: {
      with: { ...ofVersion, seen: true },
      asks: `PATCH ${EVENT}`,
      body: { seen: true },
      // The request names `seen` alone, so the comment must keep its empty string: a field left
      // out is not a field to clear.
      after: () => expect(event).toMatchObject({ seen: true, comment: '' }),
    },
    searchEvent: [
      {
        with: { namespace, ...search },
        asks: `POST ${NAMESPACE}/event/search`,
        body: search,
        reply: { total_data: 2 },
      },
      {
        with: {
          namespace,
          cpu: 'c',
          gpu: 'g',
          memoryStart: 1,
          memoryEnd: 2,
          dateStart: '2020-01-01T00:00:00Z',
          dateEnd: '2021-01-01T00:00:00Z',
          additionalInfos: [{ key: 'level', operator: '=', value: 'Harbor' }],
          platforms: ['windows'],
          gameIds: [comet.id],
          gameVersionIds: ['v'],
          userIds: [ada.userId],
          computerName: 'pc',
        },
        asks: `POST ${NAMESPACE}/event/search`,
        body: {
          cpu: 'c',
          gpu: 'g',
          memory_start: 1,
          memory_end: 2,
          date_start: '2020-01-01T00:00:00Z',
          date_end: '2021-01-01T00:00:00Z',
          additional_infos: [{ key: 'level', operator: '=', value: 'Harbor' }],
          platform: ['windows'],
          game_id: [comet.id],
          game_version_id: ['v'],
          user_ids: [ada.userId],
          computer_name: 'pc',
        },
        reply: { data: [] },
      },
    ],
    fetchAffectedUserByEventList: {
      with: { namespace, gameId: comet.id },
      asks: `GET ${NAMESPACE}/events/users?gameId=${comet.id}`,
      reply: { data: [{ computer_name: 'WORKSTATION-01', total_crash: 2 }, { total_crash: 1 }] },
    },
    fetchCrashByGuid: {
      with: { namespace, crashGUID: guid },
      asks: `GET ${NAMESPACE}/events/${guid}`,
      reply: { event_id: event.id, issue_id: crash.issueId },
    },
    fetchCrashGrouping: {
      with: { namespace, gameId: comet.id },
      asks: `GET ${GAME}/crashgrouping`,
      reply: { rules: [] },
    },
    updateCrashGrouping: {
      with: { namespace, gameId: comet.id, ...grouping },
      asks: `POST ${GAME}/crashgrouping`,
      body: grouping,
    },
    sendSampleEvent: {
      with: { namespace, gameId: comet.id, gameVersionId: build.row.game_version_id, buildId: build.id },
      asks: `POST ${NAMESPACE}/events/sample`,
      body: { build_id: build.id, game_id: comet.id, game_version_id: build.row.game_version_id },
      // The sample is expected as the newest crash of the world, hence `at(-1)`, and must belong
      // to the build that was passed.
      after: () =>
        expect(world.crashes.at(-1)).toMatchObject({
          message: 'Sample crash',
          events: [{ buildId: build.id }],
        }),
    },
  }
})

// These values are built by hand to show the difference between a field that is missing, one that
// is null and one of the wrong type.
describe('crash records', () => {
  // Turns a list of names into an object of empty strings: `'id name'` becomes `{ id: '', name: ''
  // }`. That is enough here, because the codecs accept an empty string as text.
  const texts = (names: string) => Object.fromEntries(names.split(' ').map((name) => [name, '']))
  const frame = { ...texts('function location module'), line_number: 1, is_ignored: false }
  // The text fields that both the listed and the full crash require. A name that only one of them
  // has belongs in `listed` or `inFull`.
  const shared = texts(
    'user_id engine_name game_version_id game_version_name platform_name exception_message computer_name ' +
      'user_name build_id build_name comment time_occurrence',
  )
  // Leaves out `crash_guid` and `crash_type`, which a listed crash may lack.
  const listed = {
    ...shared,
    ...texts('id game_name game_id issue_id'),
    seen: false,
    editor_build: false,
    callstack: frame,
  }
  // The two Unity stacks are left out because they are optional. `additional_info` may be null but
  // not missing, so it has to be here.
  const inFull = {
    ...shared,
    ...texts(
      'event_id dmp_file_url game_version keystroke_url log_file_url session_id video_url source_context ' +
        'platform_architecture engine_version crash_guid crash_type crash_xml_url',
    ),
    callstacks: [frame],
    modules: [],
    seen: false,
    is_live: false,
    additional_info: null,
  }

  // Each failing row differs from the valid `inFull` in one field, so a failure points to that
  // field. A null `crash_type` passes in a list but not in a full crash, and the values of
  // `additional_info` must be texts, so the number 1 is refused.
  test.each([
    ['a listed crash without identifier and type', EventCodec, listed, true],
    ['a listed crash with neither', EventCodec, { ...listed, crash_guid: null, crash_type: null }, true],
    ['a crash in full', CrashEventCodec, inFull, true],
    ['a crash in full without its type', CrashEventCodec, { ...inFull, crash_type: null }, false],
    ['further information', CrashEventCodec, { ...inFull, additional_info: { level: 'a' } }, true],
    ['further information in numbers', CrashEventCodec, { ...inFull, additional_info: { level: 1 } }, false],
    ['no managed stack', CrashEventCodec, { ...inFull, unity_csharp_callstacks: null }, true],
  ])('%s', (_, codec, value, passes) => {
    expect(codec.is(value)).toBe(passes)
  })
})

// An empty string counts as missing, just like an absent field. The computer name comes first,
// then the user name, then the user id, and `-` stands in when nothing is known. Parentheses
// appear only when both names are present.
test.each([
  [{ computerName: 'PC', userName: 'ann', userId: 'u1' }, 'PC (ann)'],
  [{ computerName: 'PC', userName: '' }, 'PC'],
  [{ computerName: '', userName: 'ann' }, 'ann'],
  [{ computerName: '', userName: '', userId: 'u1' }, 'u1'],
  [{}, '-'],
])('%j is shown as %s', (machine, label) => {
  expect(getComputerMachine(machine)).toBe(label)
})
