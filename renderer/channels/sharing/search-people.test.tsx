import { test } from 'vitest'

import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { useSearchUserAndGroups } from './search-people.ts'

test('the search finds members and groups, each of them once', async () => {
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
