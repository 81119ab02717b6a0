import { generatePath, useLocation } from 'react-router'
import { test } from 'vitest'

import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { gamePath, menus } from '../../foundation/vocabulary/hub-routes.ts'
import { gameChoice } from '../game-choice/game-choice.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { OnlyWithHitchReports } from './hitch-reports.tsx'
import { useQueryParams } from './query-params.ts'

test('two changes of the query at the same time are both kept, even from different components', async () => {
  const { studio, open } = await startScreenTest()
  function Filter({ name, value }: { name: string; value: string }) {
    const query = useQueryParams()
    const change = () => {
      query.setQueryParam(name, value)
      query.removeQueryParams('page')
      query.updateQueryParam()
    }
    return (
      <button type="button" onClick={change}>
        {`${name}: ${query.getSearchQueryStringValue(name) || 'any'}`}
      </button>
    )
  }
  const filters = (
    <>
      <Filter name="sort" value="name:asc" />
      <Filter name="type" value="a&b" />
      <Place />
    </>
  )
  const page = await open(filters, { as: studio.world.member('Ada Brandt'), at: '/list?page=2' })
  const buttons = [await page.find('sort: any'), await page.find('type: any')]
  for (const button of buttons) button.click()
  await page.sees('at /list?sort=name%3Aasc&type=a%26b.')
  await page.find('type: a&b')
})

function Place() {
  const { pathname, search } = useLocation()
  return <p>{`at ${pathname}${search}.`}</p>
}

test.each([
  [true, 'the reports'],
  [false, `at ${menus.games}`],
])('with hitch reports enabled: %s, their address leads to: %s', async (isOn, place) => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const { id: gameId } = studio.world.game('Comet')
  tenantOf(studio.world).defaultUserFlags = { kelvo_hitch_reporter: isOn }
  const feature = {
    gameRoutes: [
      { Component: OnlyWithHitchReports, children: [{ path: gamePath.hitches, element: 'the reports' }] },
    ],
  }
  const page = await open([feature, gameChoice], { as: ada, at: generatePath(gamePath.hitches, { gameId }) })
  await page.sees(place)
})
