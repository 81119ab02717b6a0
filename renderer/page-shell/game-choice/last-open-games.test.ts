import { expect, onTestFinished, test } from 'vitest'

import { installPageShell } from '../../foundation/testing/page-shell.ts'
import { LastOpenNamespaceGameHelper } from './last-open-games.ts'

test("saving a member's last game keeps the entries of other members and of newer hubs", async () => {
  installPageShell()
  onTestFinished(() => localStorage.clear())
  const unreadable = { namespace: 'studio', gameId: { of: 'a newer hub' } }
  const luis = { namespace: 'studio', userId: 'luis', gameId: 'comet' }
  localStorage.setItem('namespace-selected-game', JSON.stringify([unreadable, luis]))
  const ada = { namespace: 'studio', userId: 'ada', gameId: 'harbor' }
  const { getNamespaceSelectedGame, saveNamespaceSelectedGame } = LastOpenNamespaceGameHelper
  const petra = { ...ada, userId: 'petra' }
  await Promise.all([saveNamespaceSelectedGame(ada), saveNamespaceSelectedGame(petra)])

  expect(JSON.parse(localStorage.getItem('namespace-selected-game')!)).toEqual([unreadable, luis, ada, petra])
  expect(await getNamespaceSelectedGame(luis)).toEqual(luis)
})
