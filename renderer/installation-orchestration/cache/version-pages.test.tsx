import { expect, test } from 'vitest'

import { APIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { scriptBackend } from '../../page-shell/data/scripted-backend.ts'
import { useVersionsListPaginated } from './version-pages.ts'

const paging = { first: '', last: '', next: '', previous: '' }

function showVersions(totalVersions: number) {
  const questions: string[] = []
  const { apiAsyncParam } = scriptBackend({
    '/versions': ({ searchParams }) => {
      questions.push(
        [
          'offset',
          'search',
          'platformId',
          'platformFlag',
          'sortBy',
          'test',
          'branchId',
          'startTime',
          'endTime',
        ]
          .map((name) => searchParams.get(name) ?? '-')
          .join(' ')
          .replace(/( -)+$/, ''),
      )
      return { data: [], paging, total_data: totalVersions }
    },
  })
  const { result } = renderHook(useVersionsListPaginated, { namespace: 'n', gameId: 'g' }, (node) => (
    <APIAsyncParamContext value={apiAsyncParam}>{node}</APIAsyncParamContext>
  ))
  return { questions, list: result }
}

test("the list of versions is read page by page with the member's filters", async () => {
  const { questions, list } = showVersions(45)
  const ask = (question: () => Promise<void>) => act(question)
  await ask(() => {
    list.current.changeAdditionalData(() => ({ completePlatformIds: new Set([1, 2]) }))
    return list.current.fetchCurrentPage()
  })
  expect(list.current.maxPage).toBe(3)
  await ask(() => list.current.changePageAndFetch(7))
  await ask(() => list.current.changeSort(() => ({ t: 'versionString', sort: 'asc' })))
  await ask(() => list.current.changeSearchFieldAndFetch('1.2'))
  await ask(() => list.current.changePageAndFetch(0))
  await ask(() => list.current.changeFilters((filters) => ({ ...filters, platformIds: new Set([2]) })))
  await ask(() =>
    list.current.changeFilters((filters) => ({
      ...filters,
      platformIds: new Set(),
      includeVersionsWithoutBuild: true,
    })),
  )
  const [startTime, endTime] = ['2027-01-01T00:00:00.000Z', '2027-01-02T00:00:00.000Z'] as const
  await ask(() =>
    list.current.changeFilters((filters) => ({
      ...filters,
      hasTestOnly: true,
      branchIds: new Set([7]),
      date: { t: 'custom', startDate: Date.parse(startTime), endDate: Date.parse(endTime) },
    })),
  )
  expect(questions).toEqual([
    '0 - 1,2 1 created_at:desc',
    '40 - 1,2 1 created_at:desc',
    '40 - 1,2 1 version_string:asc',
    '0 1.2 1,2 1 version_string:asc',
    '0 1.2 1,2 1 version_string:asc',
    '0 1.2 2 1 version_string:asc',
    '0 1.2 - - version_string:asc',
    `0 1.2 - - version_string:asc true 7 ${startTime} ${endTime}`,
  ])
})
