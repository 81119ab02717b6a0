/** A member asks the assistant, and gets answers from the studio's own data. */
import path from 'node:path'

import { expect, test } from 'vitest'

import type { SampleTurn } from '../../studio/services/assistant-thoughts.ts'
import { paceOf, turnsOf } from '../../studio/services/assistant.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { openSampleDesk } from './sample-desk.ts'

const INVITATION = 'Ask anything or send /help to show all commands'

async function openAssistant() {
  const desk = await openSampleDesk()
  const { studio, running } = desk
  await desk.signIn('Ada Brandt')

  const button = (name: string) => running.page.getByRole('button', { name, exact: true })
  const open = async () => {
    await desk.open('/games/{Harbor Lights}/channels/discover')
    await button('AI Assistant').click()
    await running.page.locator('[role=textbox]:focus').waitFor()
  }
  await open()
  return {
    studio,
    running,
    button,
    /** As if the member came back the next day. */
    async restart() {
      await running.restart()
      await open()
    },
    answer: (...turns: SampleTurn[]) => turnsOf(studio.world).push(...turns),
    /** The latest request to the model. */
    told: () => JSON.stringify(studio.requests.findLast(({ path: to }) => to.endsWith('/v1/messages'))?.body),
    async ask(question: string) {
      const { keyboard } = running.page
      await running.page.getByRole('textbox', { name: INVITATION }).click()
      await keyboard.type(question)
      await keyboard.press('Enter')
    },
  }
}

test.skipIf(!hasBrowser)(
  'a colleague, a channel and a build are mentioned with the keyboard, and the conversation survives a restart',
  async () => {
    const { running, button, answer, told, restart } = await openAssistant()
    const { page } = running
    const { keyboard } = page
    const mention = async (typed: string, option: string) => {
      await keyboard.type(typed)
      await page.getByRole('option', { name: option }).first().waitFor()
      await keyboard.press('Enter')
    }
    await mention('Does @leo', 'Leo Santoro')
    // An unsent question is still there when the panel is opened again.
    await button('AI Assistant').press('Enter')
    await button('AI Assistant').press('Enter')
    await page.locator('[role=textbox]:focus').waitFor()
    await mention('know #nightl', 'Nightly')
    await keyboard.press('Shift+Enter')
    await mention('and $4821', 'harbor-4821')
    await keyboard.press('Backspace')
    await keyboard.press('Backspace')
    await keyboard.press('Control+z')
    await keyboard.type('?')
    answer('He **does**.')
    await keyboard.press('Enter')
    await page.getByText('He does.').waitFor()
    expect(told()).toMatch(
      /Does @\[Leo Santoro\]\([^)]+\) know #\[Nightly\]\([^)]+\) \\nand \$\[[^\]]*harbor-4821[^\]]*\]\(versionId:[^)]+,buildId:[^)]+\) \?"/,
    )
    await button('Good').click()
    await button('Bad').waitFor({ state: 'detached' })

    await restart()
    const { page: next } = running
    await next.getByText('@Leo Santoro').waitFor()
    await next.getByText('He does.').waitFor()
    expect(await next.getByRole('button', { name: 'Good', exact: true }).getAttribute('aria-pressed')).toBe(
      'true',
    )
  },
)

/** Shows what the preview frame can access. */
const CURIOUS_PAGE = `<!doctype html><h1>Waiting</h1><script>
  const tried = [() => typeof hubShell, () => parent.document.title, () => localStorage.length]
  const tell = (reach) => { try { return reach() } catch { return 'no' } }
  document.querySelector('h1').textContent = tried.map(tell).join(', ')
</script>`

test.skipIf(!hasBrowser)(
  'crashes are looked up and link to their page, and a generated page starts in the preview',
  async () => {
    const { running, studio, button, answer, ask } = await openAssistant()
    const { page } = running
    await ask('What crashes most?')
    const found = page.getByRole('row').nth(1).getByRole('link')
    const crash = (await found.textContent())!

    paceOf(studio.world).pauseMs = 20
    answer(`Here it is:\n\n\`\`\`html\n${CURIOUS_PAGE}\n\`\`\``)
    await ask('Write me a page')
    // The page's source is visible while it grows, and the finished page can be run.
    await page.getByRole('button', { name: 'HTML Preview' }).click()
    await page.getByText('<h1>Waiting</h1>').waitFor()
    await button('Preview').click()
    await page.frameLocator('iframe').getByRole('heading', { name: 'undefined, no, no' }).waitFor()

    await button('Unmaximize').click()
    await page.locator('iframe').waitFor({ state: 'detached' })
    await page.getByRole('complementary').getByRole('button', { name: 'Maximize' }).click()

    // The panel must not cover the page that a link opens.
    await found.click()
    await page.getByRole('heading', { name: crash }).click()
    await page.getByText('Context: !Crash').waitFor()
  },
)

test.skipIf(!hasBrowser)('the log keeps its position if the member scrolls up during an answer', async () => {
  const { running, studio, answer, ask } = await openAssistant()
  const { page } = running
  const lines = (count: number) => Array.from({ length: count }, (_, at) => `Line ${at}\n\n`).join('')
  answer(lines(60))
  await ask('Tell me much')
  await page.getByText('Line 59').waitFor()
  const log = page.getByRole('complementary', { name: 'AI Assistant' }).getByRole('log')
  const restPx = () => log.evaluate((place) => place.scrollHeight - place.clientHeight - place.scrollTop)
  await expect.poll(restPx).toBeLessThan(2)

  paceOf(studio.world).pauseMs = 20
  answer(lines(40))
  await ask('Tell me more')
  await log.hover()
  await page.mouse.wheel(0, -300)
  await log.getByText('Line 39').nth(1).waitFor()
  expect(await restPx()).toBeGreaterThan(300)
  await ask('And now?')
  await expect.poll(restPx).toBeLessThan(2)
})

test.skipIf(!hasBrowser)('a long answer that arrives in one piece is shown from its beginning', async () => {
  const { running, ask } = await openAssistant()
  const log = running.page.getByRole('complementary', { name: 'AI Assistant' }).getByRole('log')
  for (const times of [1, 2]) {
    await ask('/help')
    const title = log.getByRole('heading', { name: 'Kelvo Assistant Help' })
    await expect.poll(() => title.count()).toBe(times)
    const belowTopPx = async () => (await title.last().boundingBox())!.y - (await log.boundingBox())!.y
    await expect.poll(belowTopPx).toBeLessThan(20)
    expect(await belowTopPx()).toBeGreaterThanOrEqual(0)
  }
})

test.skipIf(!hasBrowser)("a tool of the member's own MCP server is used, too", async () => {
  const { running, button, answer, ask, told } = await openAssistant()
  const { page } = running
  await button('Application Settings').click()
  await page.getByRole('dialog').getByRole('button', { name: 'AI Assistant' }).click()
  await button('Add MCP Server').click()
  await page.getByPlaceholder('Server name').fill('Greeter')
  await page.getByPlaceholder('Command to execute').fill(process.execPath)
  const program = path.join(import.meta.dirname, '../tools/mcp/server.mjs')
  await page.getByPlaceholder('Launch Arguments').fill(`${program} greet`)
  await page.getByRole('textbox', { name: 'Environment Variables' }).fill('GREETING=Ahoy')
  await button('Save').click()
  await page.getByText('STDIO | CONNECTED').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
  await button('AI Assistant').click()
  answer([{ tool: 'greet', input: {} }], 'It greets.')
  await ask('Greet me')
  await button('Yes').click()
  await page.getByText('It greets.').waitFor()
  expect(told()).toContain('Ahoy')
})
