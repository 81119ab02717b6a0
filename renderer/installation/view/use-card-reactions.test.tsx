import { Provider } from 'jotai'
import { expect, test } from 'vitest'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { useGameConfigState } from '../../foundation/state/state.ts'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { forgetLostBuild, repairOnce, uninstallWithdrawn } from '../jobs/build-jobs.tsx'
import type { CardJob } from '../jobs/card-jobs.ts'
import type { LinkWish } from '../jobs/link.tsx'
import { makeKnown } from '../samples/make-known.ts'
import type { Sample } from '../samples/make-known.ts'
import { states } from '../samples/states.ts'
import { useCardReactions } from './use-card-reactions.ts'

const names = new Map<CardJob, string>([
  [repairOnce, 'repair'],
  [uninstallWithdrawn, 'uninstall'],
  [forgetLostBuild, 'forget'],
])

/** What a card does without a press. */
function reactTo(known: ReturnType<typeof makeKnown>, isRemovedWhenDeleted = false): string[] {
  const run: string[] = []
  const begin = async (job: CardJob) => void run.push(names.get(job) ?? 'something else')
  const useReactions = () => {
    useCardReactions({ known, engine: null, linkWish: null, wishesToPlay: false, endWish() {}, run: begin })
    return useGameConfigState()
  }
  const { result } = renderHook(useReactions, undefined, (hook) => <Provider>{hook}</Provider>)
  act(() => result.current[1]({ uninstall_after_build_is_deleted: isRemovedWhenDeleted } as never))
  return run
}

test.each<[string, Sample, string[]]>([
  ['A damaged build is repaired', states.Installed.Damaged, ['repair']],
  ['A damaged smart build waits for the member', { ...states.Installed.Damaged, isSmart: true }, []],
  ['A repair that was paused stays paused', { track: 'Editor', state: 'half repaired' }, []],
  ['A build that runs here is left alone', states.Installed.Ready, []],
  [
    'Of a console’s build it is seen whether it is still there',
    states['For a devkit']['Installed here only'],
    ['forget'],
  ],
])('%s', (_, sample, jobs) => expect(reactTo(makeKnown(sample))).toEqual(jobs))

/** The studio has deleted the installed build, and its track has moved on. */
function makeWithdrawn() {
  const known = makeKnown({ track: 'Desktop', state: 'ready', hasUpdate: true })
  const { installation } = known
  const track: Track = { ...installation.track!, builds: [{ build_id: 'next-id', time: '', track_id: '' }] }
  return { ...known, installation: { ...installation, track, records: 'deleted' as const } }
}

test('a build that was deleted for everybody goes from here only where the studio wants that', () => {
  const withdrawn = makeWithdrawn()
  expect(reactTo(withdrawn, true)).toEqual(['uninstall'])
  expect(reactTo(withdrawn)).toEqual([])
  const { installation } = withdrawn
  // Perhaps it is the head that was deleted.
  expect(reactTo({ ...withdrawn, installation: { ...installation, destination: null } }, true)).toEqual([])
})

test('a link that has turned to another card wants nothing more of this one', () => {
  const jobs: CardJob[] = []
  const known = makeKnown({ track: 'Desktop' })
  const { rerender } = renderHook(
    (linkWish: LinkWish | null) =>
      useCardReactions({
        known,
        engine: null,
        linkWish,
        wishesToPlay: false,
        endWish() {},
        run: async (job) => void jobs.push(job),
      }),
    'download',
    (hook) => <Provider>{hook}</Provider>,
  )
  rerender('play')
  expect(jobs.map(({ until }) => until?.aborted)).toEqual([false, false])
  rerender(null)
  expect(jobs.map(({ until }) => until?.aborted)).toEqual([true, true])
})
