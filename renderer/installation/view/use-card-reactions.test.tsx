import { Provider } from 'jotai'
import { expect, test, vi } from 'vitest'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { useGameConfigState } from '../../foundation/state/state.ts'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import type { BuildState } from '../../installation-orchestration/installation-orchestration.ts'
import type { CardKnown } from '../face/card-known.ts'
import { forgetLostBuild, repairOnce, uninstallWithdrawn } from '../jobs/build-jobs.tsx'
import type { CardJob, CardTools } from '../jobs/card-jobs.ts'
import type { LinkWish } from '../jobs/link.tsx'
import { makeKnown } from '../samples/make-known.ts'
import type { Sample } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import { states } from '../samples/states.ts'
import { useCardReactions } from './use-card-reactions.ts'

const names = new Map<CardJob, string>([
  [repairOnce, 'repair'],
  [uninstallWithdrawn, 'uninstall'],
  [forgetLostBuild, 'forget'],
])

/** Returns the jobs that a card starts on its own. */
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
  ['a damaged build is repaired', states.Installed.Damaged, ['repair']],
  ['a damaged smart build waits for the member', { ...states.Installed.Damaged, isSmart: true }, []],
  ['a repair that was paused stays paused', { track: 'Editor', state: 'half repaired' }, []],
  ['a build that runs here starts no job', states.Installed.Ready, []],
  ['the folder of a console’s build is checked', states['For a devkit']['Installed here only'], ['forget']],
])('%s', (_, sample, jobs) => expect(reactTo(makeKnown(sample))).toEqual(jobs))

test('a build that is still damaged after an automatic repair is repaired again only once it was complete', async () => {
  const repairs = vi.fn(async (): Promise<Result<null, null>> => right(null))
  const { engine } = makeStandInEngine({ apis: { doRepair: repairs } })
  const jobs: Promise<unknown>[] = []
  const { rerender } = renderHook(
    (known: CardKnown) =>
      useCardReactions({
        known,
        engine: null,
        linkWish: null,
        wishesToPlay: false,
        endWish() {},
        run: async (job) => void jobs.push(job.run({ known, engine } as CardTools)),
      }),
    makeKnown(states.Installed.Ready),
    (hook) => <Provider>{hook}</Provider>,
  )
  const pass = async (...passed: BuildState[]) => {
    for (const state of passed) {
      rerender(makeKnown({ ...states.Installed.Damaged, state }))
      await Promise.all(jobs)
    }
    return repairs.mock.calls.length
  }
  repairs.mockResolvedValueOnce(left(null))
  expect(await pass('broken')).toBe(1)
  expect(await pass('verifying', 'broken')).toBe(2)
  expect(await pass('repairing', 'broken')).toBe(2)
  expect(await pass('repairing', 'ready', 'broken')).toBe(3)
})

/** The installed build was deleted in the studio, and its track delivers another one. */
function makeWithdrawn() {
  const known = makeKnown({ track: 'Desktop', state: 'ready', hasUpdate: true })
  const { installation } = known
  const track: Track = { ...installation.track!, builds: [{ build_id: 'next-id', time: '', track_id: '' }] }
  return { ...known, installation: { ...installation, track, records: 'deleted' as const } }
}

test('a build that was deleted in the studio is uninstalled only if the studio wants that', () => {
  const withdrawn = makeWithdrawn()
  expect(reactTo(withdrawn, true)).toEqual(['uninstall'])
  expect(reactTo(withdrawn)).toEqual([])
  const { installation } = withdrawn
  // The deleted build may be the head.
  expect(reactTo({ ...withdrawn, installation: { ...installation, destination: null } }, true)).toEqual([])
})

test('a link that moves on to another card aborts its job here', () => {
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
