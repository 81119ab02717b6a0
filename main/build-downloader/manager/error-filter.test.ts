import { expect, test } from 'vitest'

import { FileAccessError } from '../../../shared/installers/file-access-error.ts'
import {
  PatchErrorFileProvision,
  PatchErrorFileWrite,
  PatchErrorSecureURLMissing,
  PatchErrorUnknown,
} from '../../../shared/installers/install-errors.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { makeErrorFilter } from './error-filter.ts'

test('a full disk and a refused request are reported once, other errors every time', () => {
  const isFull = FileAccessError.make({ code: 'ENOSPC' })
  const refusal = PatchErrorSecureURLMissing.make(FetchErrorWithResponse.make({ code: 403, url: '' }))
  const errors = [
    PatchErrorFileWrite.make(isFull),
    PatchErrorUnknown.make('odd'),
    PatchErrorFileWrite.make(isFull),
    PatchErrorUnknown.make('odd'),
    PatchErrorFileProvision.make(isFull),
    PatchErrorFileWrite.make(FileAccessError.make({ code: 'EACCES' })),
    refusal,
    refusal,
  ]
  expect(errors.map(makeErrorFilter())).toEqual([true, true, false, true, true, true, true, false])
})
