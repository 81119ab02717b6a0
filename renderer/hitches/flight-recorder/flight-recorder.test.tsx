/*
 * Opens the flight recorder in a test studio with one hitch in a crashed session, clicks its
 * marker and checks what replaces the placeholder text.
 */
import { expect, test } from 'vitest'

import { addHitch } from '../../../studio/world/hitches.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { find, findAll } from '../../widgets/testing.tsx'
import { FlightRecorder } from '../hitches.tsx'

test('a hitch in the timeline of a crash opens below it, without links to other pages', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const hitch = addHitch(studio.world, comet.id, comet.build().row, { level_name: 'Asteroid belt' })
  // The session starts at the moment of the hitch, so its marker sits at 0 percent.
  const session = { started_at: hitch.occurred_at, duration_seconds: 60, has_crash: true }
  const page = await open(
    <FlightRecorder gameId={comet.id} session={session} hitches={[hitch]}>
      Choose one
    </FlightRecorder>,
    { as: ada },
  )
  await page.sees('Choose one')
  find('[role=group] button').click()
  await page.sees('GPU / RHI')
  await page.seesNot('Choose one')
  await page.sees(hitch.session_id.slice(0, 8))
  // `hasLinks` is not passed, so the ids in the details must be plain text.
  expect(findAll('dl a')).toEqual([])
})
