import { expect, test } from 'vitest'

import { turnsOf } from '../../studio/services/assistant.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { gameChoice } from '../page-shell/game-choice/game-choice.ts'
import { startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { assistant } from './assistant.ts'

test('an answer is drawn as it comes, its links lead to pages, and a reload brings it back', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  tenantOf(studio.world).defaultUserFlags = { kelvo_ai_assistant: true }
  const comet = studio.world.game('Comet')
  const at = `/games/${comet.id}/devices`
  const link = `kelvo-hub://games/${comet.id}/crash/issue/7?eventId=8`
  turnsOf(studio.world).push(
    `It is **one** issue. [Open it](${link}) <img src=x> [never](javascript:alert(1))`,
  )
  const openPanel = async () => {
    const page = await open([gameChoice, assistant], { as: ada, at })
    await page.press('AI Assistant')
    return page
  }
  const page = await openPanel()
  await page.types('Ask anything or send /help to show all commands', 'Why does it crash?')
  await page.press('Send')
  await page.sees('It is one issue. Open it <img src=x> never')
  expect(document.querySelector('a[href^="javascript"], section img')).toBeNull()
  await page.press('Open it')
  await page.sees(`at /games/${comet.id}/crash/issue/7?eventId=8`)
  await openPanel()
  await page.sees('It is one issue.')
})
