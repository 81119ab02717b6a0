import { expect, test } from 'vitest'

import { addSavedProgress } from './saved-progress.ts'

const saved = { current_byte: 600, total_byte: 1000, current_files: 3, total_files: 10 }

test.each([
  [
    'continues from where it was paused',
    saved,
    { current: 2, total: 7, current_byte: 100, total_byte: 400 },
    [5, 10, 700, 1000],
  ],
  [
    'starts from zero if it was paused before its first byte',
    { ...saved, total_byte: 0, current_byte: 0 },
    { current: 2, total: 7, current_byte: 100, total_byte: 400 },
    [5, 10, 100, 400],
  ],
  ['keeps its bytes while only files are counted', saved, { current: 2, total: 7 }, [5, 10, 600, 1000]],
  ['keeps its progress while it is paused', saved, null, [3, 10, 600, 1000]],
])('a download %s', (_, before, news, [current, total, current_byte, total_byte]) =>
  expect(addSavedProgress(before, news)).toMatchObject({ current, total, current_byte, total_byte }),
)
