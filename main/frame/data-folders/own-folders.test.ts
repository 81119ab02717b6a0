import { mkdir, mkdtemp, rm, symlink } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect, test } from 'vitest'

import { hasLinks } from '../../../test/has-links.ts'
import { isOnlyTheHubs } from './own-folders.ts'

const machine = {
  platform: 'win32' as const,
  env: {
    APPDATA: '/home/ada/AppData/Roaming',
    ProgramFiles: '/programs',
    OneDrive: '/home/ada/OneDrive - Studio',
    ONEDRIVECONSUMER: '/cloud',
  },
  homeDir: '/home/ada',
  personalFolders: ['/drive/Dokumente'],
}

test.each([
  ['/games/comet', true],
  ['/home/ada/Documents/comet', true],
  ['/home/ada/games', true],
  ['', false],
  ['games', false],
  ['/', false],
  ['/home', false],
  ['/home/ada', false],
  ['/home/ada/Documents/', false],
  ['/home/ada/documents', false],
  ['/home/ada/comet/..', false],
  ['/home/ada/AppData', false],
  ['/programs', false],
  ['/home/ada/OneDrive - Studio/Documents/comet', true],
  ['/home/ada/OneDrive - Studio/Documents', false],
  ['/home/ada/OneDrive - Studio', false],
  ['/cloud/Desktop', false],
  ['/drive/Dokumente/comet', true],
  ['/drive/Dokumente', false],
  ['/drive', false],
])('the hub may remove the folder "%s" with everything in it: %s', async (folder, isAllowed) => {
  expect(await isOnlyTheHubs(folder, machine)).toBe(isAllowed)
})

test.runIf(hasLinks)('a personal folder is recognised even behind a link', async () => {
  const folder = await mkdtemp(path.join(tmpdir(), 'own-folders-'))
  const homeDir = path.join(folder, 'home')
  for (const name of ['Documents', 'comet']) await mkdir(path.join(homeDir, name), { recursive: true })
  await symlink(homeDir, path.join(folder, 'link'))
  const answers = ['Documents', 'comet'].map((name) =>
    isOnlyTheHubs(path.join(folder, 'link', name), { platform: 'linux', env: {}, homeDir }),
  )
  expect(await Promise.all(answers)).toEqual([false, true])
  await rm(folder, { recursive: true })
})
