import { expect, test } from 'vitest'

import { FileAccessError } from '../../../shared/installers/file-access-error.ts'
import {
  PatchErrorFileProvision,
  PatchErrorFileWrite,
  PatchErrorUnknown,
} from '../../../shared/installers/install-errors.ts'
import { makeErrorFilter } from './error-filter.ts'

test('a full disk is told of once, whatever else fails', () => {
  const isFull = FileAccessError.make({ code: 'ENOSPC' })
  const errors = [
    PatchErrorFileWrite.make(isFull),
    PatchErrorUnknown.make('odd'),
    PatchErrorFileWrite.make(isFull),
    PatchErrorUnknown.make('odd'),
    PatchErrorFileProvision.make(isFull),
    PatchErrorFileWrite.make(FileAccessError.make({ code: 'EACCES' })),
  ]
  expect(errors.map(makeErrorFilter())).toEqual([true, true, false, true, true, true])
})
