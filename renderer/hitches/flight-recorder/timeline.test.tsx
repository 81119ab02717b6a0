/*
 * Renders `HitchTimeline` alone to check three behaviours: how few markers a new selection
 * redraws, what an empty session with a crash shows, and how the arrow keys walk through the
 * hitches.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'

import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import { find, nameOf, press, render } from '../../widgets/testing.tsx'
import { HitchTimeline } from './timeline.tsx'

const session = { started_at: '2027-01-11T08:00:00Z', duration_seconds: 60, has_crash: true }

test('selecting a hitch re-renders only the markers of the old and the new one', () => {
  let drawn = 0
  // One array is shared by both renders, so the memoized placement keeps its objects and the
  // markers get the same `place` again.
  const hitches = Array.from({ length: 9 }, (_, at) => ({
    id: String(at),
    min_fps: 11,
    occurred_at: session.started_at,
    /** Each render of a marker reads this field once. */
    get bottleneck() {
      drawn++
      return 'GPU'
    },
  })) as unknown as HitchListItem[]
  // Created once, because a new function for each render would defeat the memoized markers.
  const select = () => {}
  const timeline = (selectedHitchId: string) => (
    <HitchTimeline
      hitches={hitches}
      session={session}
      selectedHitchId={selectedHitchId}
      onSelectHitch={select}
    />
  )
  const { rerender } = render(timeline('3'))
  // Drops the reads of the first render, which include those made while building the descriptions.
  drawn = 0
  rerender(timeline('4'))
  // Marker 3 loses its active state and marker 4 gains it; the other seven are skipped.
  expect(drawn).toBe(2)
})

test('a session with a crash but no hitches shows both facts', () => {
  render(<HitchTimeline hitches={[]} session={session} selectedHitchId={null} onSelectHitch={() => {}} />)
  expect(document.body.textContent).toContain('Crash')
  expect(document.body.textContent).toContain('No FPS drops in this session')
})

// With nothing selected, Right starts at the oldest hitch and Left at the newest. Four times Right
// gives Dawn, Noon, Dusk and, wrapping around, Dawn. Right then Left goes to Dawn and back over
// the start to Dusk.
test.each([
  { keys: ['Right', 'Right', 'Right', 'Right'], expected: 'Dawn' },
  { keys: ['Left', 'Left'], expected: 'Noon' },
  { keys: ['Right', 'Left'], expected: 'Dusk' },
])(
  'the arrow keys $keys move through the hitches in the order of their time, to $expected',
  ({ keys, expected }) => {
    // Listed out of time order, so that moving by array order would fail the test.
    const hitches = [
      { id: 'c', level_name: 'Dusk', occurred_at: '2027-01-11T08:00:50Z' },
      { id: 'a', level_name: 'Dawn', occurred_at: '2027-01-11T08:00:10Z' },
      { id: 'b', level_name: 'Noon', occurred_at: '2027-01-11T08:00:30Z' },
    ] as HitchListItem[]
    // Holds the selection in state, since the timeline only reports a choice and relies on its
    // parent to pass it back.
    function Timeline() {
      const [chosen, choose] = useState<string | null>(null)
      return <HitchTimeline {...{ hitches, session }} selectedHitchId={chosen} onSelectHitch={choose} />
    }
    render(<Timeline />)
    for (const key of keys) press(find('[role=group]'), `Arrow${key}`)
    expect(nameOf(find('[aria-current=true]'))).toContain(`Level: ${expected}`)
  },
)
