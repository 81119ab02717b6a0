/** A member asks the assistant, and gets answers from the studio's own data. */
import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { turnsOf } from '../../studio/services/assistant.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'

/** Tells what it can reach. */
const CURIOUS_PAGE = `<!doctype html><h1>Waiting</h1><script>
  const tried = [() => typeof hubShell, () => parent.document.title, () => localStorage.length]
  const tell = (reach) => { try { return reach() } catch { return 'no' } }
  document.querySelector('h1').textContent = tried.map(tell).join(', ')
</script>`

test.skipIf(!hasBrowser)(
  'crashes are looked up and lead to their page, and a page that was written for the member runs by itself',
  async ({ onTestFinished }) => {
    const studio = await startStudio()
    fillSampleStudio(studio, { hasBanner: false })
    const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
    onTestFinished(async () => {
      await stop()
      await studio.stop()
    })
    await signInAs('Ada Brandt', hub, studio)
    await page.goto(`${PAGE_URL}#${withIds(studio.world, '/games/{Harbor Lights}/channels/discover')}`)
    await page.reload()
    const ask = async (question: string) => {
      await page.getByPlaceholder('Ask anything').fill(question)
      await page.getByRole('button', { name: 'Send' }).click()
    }

    await page.getByRole('button', { name: 'AI Assistant' }).click()
    await ask('What crashes most?')
    const found = page.getByRole('row').nth(1).getByRole('link')
    expect(await found.getAttribute('href')).toMatch(/^\/games\/.+\/crash\/issue\//)

    turnsOf(studio.world).push(`Here it is:\n\n\`\`\`html\n${CURIOUS_PAGE}\n\`\`\``)
    await ask('Write me a page')
    await page.getByRole('button', { name: 'HTML Preview' }).click()
    await page.frameLocator('iframe').getByRole('heading', { name: 'undefined, no, no' }).waitFor()
  },
)
