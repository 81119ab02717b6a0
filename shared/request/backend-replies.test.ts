import { afterEach, expect, test, vi } from 'vitest'

import { list, text } from '../core/codec.ts'
import { errorDecoder, extractServiceErrorCode } from './backend-error.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from './failures.ts'
import { ResponseBodyWithPagination } from './pagination.ts'

afterEach(() => void vi.restoreAllMocks())

test.each([
  ['{"errorCode":20000,"errorMessage":"taken"}', 20_000],
  ['{"errorCode":"20000","errorMessage":"taken"}', null],
  ['{"errorCode":20000}', null],
  ['Bad Gateway', null],
  [undefined, null],
])('the error code of %s is %s', (detail, code) => {
  const data = { code: 500, url: '', ...(detail !== undefined && { detail }) }
  expect(extractServiceErrorCode(FetchErrorWithResponse.make(data))).toBe(code)
})

test('a network error has no error code', () => {
  expect(extractServiceErrorCode(FetchErrorNetwork.make({}))).toBeNull()
})

test.each([
  ['{"errorMessage":"taken"}', undefined, 'taken'],
  ['{"errorMessage":""}', 'Try again', 'Try again'],
  ['null', undefined, 'An error occurred'],
  ['Bad Gateway', 'Try again', 'Bad Gateway'],
  ['\r\n<html><body>502 Bad Gateway</body></html>', 'Try again', 'Try again'],
  ['', undefined, 'An error occurred'],
])('the message of %j with the fallback %j is %j', (body, fallback, message) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(errorDecoder(body, fallback)).toBe(message)
})

const paging = { first: '', last: '', next: '', previous: '' }

test.each([
  ['only the needed fields', { data: ['a'], paging }, true],
  ['an empty histogram', { data: [], paging, date_histogram: { data: null } }, true],
  ['a link missing', { data: [], paging: { first: '', last: '', next: '' } }, false],
])('a page with %s', (_, page, passes) => {
  expect(ResponseBodyWithPagination(list(text)).is(page)).toBe(passes)
})
