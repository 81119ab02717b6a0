/** Measures in a real browser how smoothly the page renders a long answer while it arrives. */
import type { Page } from 'playwright-core'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { paceOf, turnsOf } from '../../studio/services/assistant.ts'
import { startStudio } from '../../studio/studio.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import { signInAs } from '../../test/harness/sign-in-as.ts'
import type { Figure } from '../bench.ts'

const LENGTH = 30_000
const DURATION_MS = 11_000
const LETTERS_AT_A_TIME = 48

const chapter = (number: number) => `## Chapter ${number}

The **hull** was released while its island was awake. See [the crash](kelvo-hub://games/1/crash/issue/${number}) and \`-tide.sleep=${number}\`.

- It needs a ship at the pier.
- It needs a storm:
  1. of any strength,
  2. from the west.

| Build | Sessions | Crashes |
| --- | ---: | ---: |
${table(8)}

\`\`\`cpp
${'// Wakes the island before anything is taken from it\nvoid Pier::release(Hull* hull) {\n  island->wake(hull);\n}\n'.repeat(4)}\`\`\`

`
function table(rows: number): string {
  return Array.from({ length: rows }, (_, at) => `| harbor-${4800 + at} | ${at * 97} | ${at * 3} |`).join(
    '\n',
  )
}
const longAnswer = (end = ''): string => {
  let text = ''
  for (let number = 1; text.length + end.length < LENGTH; number += 1) text += chapter(number)
  return text.slice(0, text.lastIndexOf('## ')) + end
}

interface TraceEvent {
  name: string
  pid: number
  tid: number
  args: { name?: string }
  /** The thread's CPU time in microseconds. Other programs on a busy machine do not increase it. */
  tdur?: number
}

/** Returns the longest time in which the page could not render, between the question and the end of the answer. */
async function ask(page: Page, question: string): Promise<number> {
  const browser = page.context().browser()!
  const finished = page.getByRole('button', { name: 'Good', exact: true })
  const before = await finished.count()
  await page.keyboard.type(question)
  await browser.startTracing(page, { categories: ['toplevel'] })
  await page.keyboard.press('Enter')
  await finished.nth(before).waitFor({ timeout: 10 * DURATION_MS })
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  const threads = traceEvents.filter(({ args }) => args.name === 'CrRendererMain')
  const isOfPage = ({ pid, tid }: TraceEvent) =>
    threads.some((thread) => thread.pid === pid && thread.tid === tid)
  return Math.max(...traceEvents.filter(isOfPage).map(({ tdur = 0 }) => tdur / 1000))
}

/** Runs in the page. Measures from the key press until the first word of the answer is painted. */
const HEAR_FIRST_WORD = `new Promise((resolve) => {
  const startedMs = performance.now()
  const observer = new MutationObserver(() => {
    if (!document.querySelector('aside').textContent.includes('Indeed')) return
    observer.disconnect()
    requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - startedMs)))
  })
  observer.observe(document, { subtree: true, childList: true, characterData: true })
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  document.activeElement.dispatchEvent(enter)
})`

async function hearFirstWord(page: Page): Promise<number> {
  await page.keyboard.type('Is it so?')
  const timeMs = await page.evaluate<number>(HEAR_FIRST_WORD)
  await page.getByRole('button', { name: 'Good', exact: true }).waitFor()
  await page.getByRole('button', { name: 'Clear Chat History' }).click()
  await page.getByRole('textbox', { name: 'Ask anything' }).click()
  return timeMs
}

async function measure(): Promise<Figure[]> {
  const studio = await startStudio()
  fillSampleStudio(studio, { hasBanner: false })
  const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
  try {
    await signInAs('Ada Brandt', hub, studio)
    await page.goto(`${PAGE_URL}#${withIds(studio.world, '/games/{Harbor Lights}/channels/discover')}`)
    await page.reload()
    await page.getByRole('button', { name: 'AI Assistant' }).click()
    await page.getByRole('textbox', { name: 'Ask anything' }).waitFor()
    turnsOf(studio.world).push('Indeed.', 'Indeed.', 'Indeed.', 'Indeed.')
    const firstMs = await hearFirstWord(page)
    const laterMs = [await hearFirstWord(page), await hearFirstWord(page), await hearFirstWord(page)]

    Object.assign(paceOf(studio.world), {
      letters: LETTERS_AT_A_TIME,
      pauseMs: (DURATION_MS * LETTERS_AT_A_TIME) / LENGTH,
    })
    const manyRows = `| Build | Sessions | Crashes |\n| --- | ---: | ---: |\n${table(200)}\n`
    turnsOf(studio.world).push(longAnswer(), longAnswer(manyRows))
    return [
      { what: 'first answer: from Enter to its first word', value: firstMs, unit: 'ms', atMost: 250 },
      { what: 'later answers: the fastest', value: Math.min(...laterMs), unit: 'ms', atMost: 100 },
      {
        what: `answer of ${LENGTH} letters: longest time without a frame`,
        value: await ask(page, 'Tell me everything'),
        unit: 'ms',
        atMost: 34,
      },
      {
        what: '… with a table of 200 rows at its end',
        value: await ask(page, 'Now as a table'),
        unit: 'ms',
        atMost: 34,
      },
    ]
  } finally {
    await stop()
    await studio.stop()
  }
}

export default [measure]
