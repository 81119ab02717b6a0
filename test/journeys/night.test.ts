import { expect, test, vi } from 'vitest'

import { controlBindings } from '../../main/build-downloader/stores/control-binding-map.ts'
import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { PATIENCE_MS } from '../patience.ts'
import { lateEvening, sleepUntil, sleepUntilUpdated, updateAtNight } from './channel-steps.ts'

const platform = { win32: 'windows', darwin: 'macos' }[process.platform as string] ?? 'linux'

const patience = { timeout: PATIENCE_MS, interval: 50 }

test.runIf(hasBrowser)(
  'a build is updated at night at its scheduled time, and removed when the member loses access to its channel',
  async ({ onTestFinished }) => {
    const studio = await startStudio()
    studio.world.member('Ada Brandt', 'admin')
    const luis = studio.world.member('Luis Ferreira', 'qa')
    const comet = studio.world.game('Comet')
    const [first, second] = ['First', 'Second'].map((name) => comet.build({ name, platform, playable: true }))
    const nightly = comet.channel('Nightly', { public: false }).admit(luis).subscribe(luis)
    const track = nightly.track('Desktop', first!)
    const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
    onTestFinished(async () => {
      await stop()
      await studio.stop()
    })
    await hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(luis))!)

    const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
    const evening = lateEvening()
    await page.clock.install({ time: evening })
    await page.goto(`${PAGE_URL}#/games/${comet.id}/channels`)
    await page.reload()
    await page.getByText('Nightly').click()
    await press('Download')
    await press('Download anyway')
    await page.getByRole('dialog').getByRole('button', { name: 'Download' }).click()
    await page.getByRole('button', { name: 'Play', exact: true }).waitFor()

    await updateAtNight(page)

    track.add(second!)
    await sleepUntil(page, evening, '23:29')
    expect(await page.getByText('Second').count()).toBe(0)
    await sleepUntilUpdated(page, evening, page.getByText('Second'))
    const installed = hub.use(controlBindings)
    await vi.waitFor(() => expect(installed.getAll()).toHaveLength(1), patience)

    nightly.revoke(luis)
    await vi.waitFor(() => expect(installed.getAll()).toEqual([]), patience)
  },
)
