import { generatePath, useLocation } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'

import { publishEvent } from '../../../studio/world/events.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { gamePath, menus } from '../../foundation/vocabulary/hub-routes.ts'
import { WebSocketProvider } from '../events/events.ts'
import { gameChoice } from '../game-choice/game-choice.ts'
import type { PageFeature } from '../page-feature.tsx'
import { DownloadSymbolButton } from '../symbols/download-symbol-button.tsx'
import { shortenPauses, startScreenTest } from '../testing/screen-test.tsx'
import { useCrashLimitReached } from './crash-limit.ts'
import { OnlyWithHitchReports } from './hitch-reports.tsx'
import { useQueryParams } from './query-params.ts'
import { useSearchUserAndGroups } from './search-people.ts'

test('members and groups are found together, each once', async () => {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  for (let at = 1; at <= 24; at++) world.member(`Tester ${at}`)
  world.group('Art', [ada])
  world.group('Audio', [ada])

  function Search() {
    const search = useSearchUserAndGroups({ namespace: ada.namespace })
    const [users, groups] = [search.filteredUserList, search.filteredUserGroupList]
    return (
      <>
        <p>{`${users.length} users, ${groups.map(({ name }) => name).join()}.`}</p>
        {search.hasNext && (
          <button type="button" onClick={search.onLoadMore}>
            More
          </button>
        )}
        <button type="button" onClick={() => search.searchWithDebounce(' Art ')}>
          Search
        </button>
        <button type="button" onClick={search.resetUserGroupSearch}>
          Reset
        </button>
      </>
    )
  }
  const page = await open(<Search />, { as: ada })
  await page.sees('20 users, Art,Audio.')
  await page.press('More')
  await page.sees('25 users, Art,Audio.')
  await page.press('Search')
  await page.sees('0 users, Art.')
  await page.press('Reset')
  await page.sees('20 users, Art,Audio.')
})

test('a crash limit counts while it lasts, and live news replace what was known', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Comet')
  const tell = (refresh_at: string) =>
    publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at } })
  tell('2001-01-01T00:00:00Z')
  tell('2101-01-01T00:00:00Z')

  function Limit() {
    const { isCrashLimitReached, limitResetAt } = useCrashLimitReached()
    return <p>{isCrashLimitReached ? `until ${limitResetAt}` : 'no limit'}</p>
  }
  const feature: PageFeature = {
    gameRoutes: [
      { path: '*', Component: Limit },
      { index: true, Component: Limit },
    ],
  }
  const page = await open([feature, gameChoice], { as: ada, at: menus.games, providers: [WebSocketProvider] })
  await page.sees('until 2101-01-01T00:00:00Z')
  tell('2001-01-02T00:00:00Z')
  await page.sees('no limit')
  tell('2102-01-01T00:00:00Z')
  await page.sees('until 2102-01-01T00:00:00Z')
})

test('a crash limit ends with its time, also when the timer comes too early', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  studio.world.game('Comet')
  publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at: '2101-01-01T00:00:00Z' } })
  const shown: boolean[] = []
  function Limit() {
    shown.push(useCrashLimitReached().isCrashLimitReached)
    return null
  }
  const feature: PageFeature = { gameRoutes: [{ index: true, Component: Limit }] }
  shortenPauses(Infinity)
  await open([feature, gameChoice], { as: ada, at: menus.games, providers: [WebSocketProvider] })
  await vi.waitFor(() => expect(shown.join()).toContain('true,false'))
})

test('two changes of the query both count, also from two places at once', async () => {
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

test('the symbols of a build leave the hub one by one', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => opened.mockRestore())
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const { id: buildId, row } = comet.build()
  const build = {
    namespace: ada.namespace,
    gameId: comet.id,
    gameVersionId: row.game_version_id,
    buildId,
  }
  studio.storage.put(`symbols/${buildId}/symbols.zip`, 'symbols')
  const page = await open(<DownloadSymbolButton {...build} label="Build Symbol" />, { as: ada })
  await vi.waitFor(async () => {
    await page.press('Build Symbol')
    expect(opened).toHaveBeenCalled()
  })
  expect(opened.mock.calls[0]![0]).toContain('symbols.zip')
})

test.each([
  [true, 'the reports'],
  [false, `at ${menus.games}`],
])('with the switch for reports of hitches at %s, their address leads to: %s', async (isOn, place) => {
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
