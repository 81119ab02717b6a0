import { mkdir, mkdtemp, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { anything } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { findPackage } from './find-package.ts'

let build: string
beforeAll(async () => {
  build = await mkdtemp(path.join(tmpdir(), 'package-'))
  await mkdir(path.join(build, 'data.pkg'))
  await writeFile(path.join(build, 'data.pkg/inner.pkg'), '')
  for (const name of ['game.PKG', 'game.pkg.bak', '.pkg', 'game.txt'])
    await writeFile(path.join(build, name), '')
  if (hasLinks) await symlink(path.join(build, 'game.txt'), path.join(build, 'link.pkg'))
})
afterAll(() => rm(build, { recursive: true }))

const Problem = makeSerializableErrorCodec('Problem', anything)

test.each([
  ['only a file', true, () => right(path.join(build, 'game.PKG'))],
  [
    'anything with the right name',
    false,
    () => left(Problem.make(['data.pkg', 'game.PKG', ...(hasLinks ? ['link.pkg'] : [])])),
  ],
])('%s counts as a package', async (_, filesOnly, expected) => {
  const found = await findPackage(build, {
    extensions: ['.pkg'],
    filesOnly,
    missing: () => Problem.make(null),
    ambiguous: (names) => Problem.make(names.toSorted()),
    unreadable: Problem.make,
  })
  expect(found).toEqual(expected())
})
