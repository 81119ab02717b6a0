import { mkdir, mkdtemp, rm, symlink } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { hasLinks } from '../../test/has-links.ts'
import { resolveInside, resolveUnlinked } from './inside.ts'

let home: string
let game: string

beforeAll(async () => {
  home = await mkdtemp(path.join(tmpdir(), 'inside-'))
  game = path.join(home, hasLinks ? 'linked game' : 'game')
  await mkdir(path.join(home, 'game', 'data'), { recursive: true })
  await mkdir(path.join(home, 'own', 'maps'), { recursive: true })
  if (!hasLinks) return
  await symlink(path.join(home, 'game'), game)
  await symlink(path.join(home, 'own'), path.join(home, 'game', 'mods'))
  await symlink(path.join(home, 'game', 'data'), path.join(home, 'game', 'data', 'again'))
})

afterAll(() => rm(home, { recursive: true, force: true }))

const ways = [
  { inner: 'data/level.pak' },
  { inner: 'new/folder/level.pak' },
  { inner: './data/../..level.pak' },
  { inner: 'mods', why: 'the link itself is in the folder' },
  { inner: 'mods/level.pak', isOnlyRead: true },
  { inner: 'mods/maps/new/level.pak', isOnlyRead: true },
  { inner: 'data/again/level.pak', isOnlyRead: true, why: 'one file would have two names' },
  { inner: 'data/../../own/level.pak', isRefused: true },
  { inner: '/etc/passwd', isRefused: true },
  { inner: 'data\0/../../x', isRefused: true },
  { inner: '.', isRefused: true },
  { inner: '', isRefused: true },
]

test.each(ways.filter(({ isOnlyRead }) => hasLinks || !isOnlyRead))(
  'which uses of the path $inner are allowed',
  async ({ inner, isOnlyRead = false, isRefused = false }) => {
    const place = path.resolve(game, inner)
    expect(resolveInside(game, inner)).toBe(isRefused ? null : place)
    expect(await resolveUnlinked(game, inner)).toBe(isRefused || isOnlyRead ? null : place)
  },
)
