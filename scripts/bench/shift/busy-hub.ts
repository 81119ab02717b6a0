import { PAGE_URL } from '../../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { fillSampleStudio } from '../../../studio/sample-studio.ts'
import { withIds } from '../../../studio/sample/addresses.ts'
import { hostPlatform } from '../../../studio/sample/platforms.ts'
import { turnsOf } from '../../../studio/services/assistant.ts'
import { startStudio } from '../../../studio/studio.ts'
import { memberNamed } from '../../../studio/world/world.ts'
import { canGo, goTo, pressFirst } from '../../../test/harness/use-screen.ts'
import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import { requireBrowser } from '../../browser.ts'
import { startHubApart } from './hub-apart.ts'
import { keptFiles } from './kept-builds.ts'
import { turnedClock } from './turned-clock.ts'
import { weighPage } from './weigh.ts'

const CARDS = 200
const KEPT = 300
/** The number of builds that are on tracks that the member follows. The hub regularly looks for newer builds there. */
export const FOLLOWED = 20

/** A page without builds of its own, to visit between measurements. */
export const BETWEEN = '/games/{Comet}/access'
export const CARDS_PAGE = '/games/{Comet}/channels/distribution/{Long day}'

/**
 * Starts the sample studio with a channel of 200 cards, and a hub on which Ada has 300 builds installed. With devkits,
 * the page believes to be on Windows, because cards offer devkits only there. It then cannot start games of the real
 * system.
 */
export async function startBusyHub({ hasDevkits = true } = {}) {
  if (!requireBrowser()) throw new Error('The benchmark needs an installed Chromium, Chrome or Edge.')
  const clock = turnedClock()
  const studio = await startStudio({ clock })
  fillSampleStudio(studio, { hasBanner: false })
  const { world } = studio
  const comet = world.game('Comet')
  const ada = world.members.find(({ displayName }) => displayName === 'Ada Brandt')!
  const makeBuild = (name: string, version = '2.0', moreFiles = {}) =>
    comet
      .version(version)
      .build({ name, platform: hostPlatform, playable: true, files: { ...keptFiles, ...moreFiles } })

  const build = makeBuild('Long day')
  const busy = comet.channel('Long day').subscribe(ada)
  for (let at = 0; at < CARDS; at++) busy.track(`Team ${at}`, build)
  const keptBuilds = Array.from({ length: KEPT }, (_, at) =>
    makeBuild(`Kept ${at}`, `1.${Math.floor(at / 5)}`),
  )
  const channel = comet.channel('Followed').subscribe(ada)
  const followed = keptBuilds.slice(0, FOLLOWED).map((one, at) => channel.track(`Track ${at}`, one))
  const kept = keptBuilds.map(({ id, row }, at) => ({
    build: { id, row },
    trackId: followed[at]?.row.id ?? null,
  }))

  const room = await openTestRoom()
  const hub = await startHubApart({
    options: {
      studio: { buildVars: studio.hubVars },
      ...room.hub,
      buildVars: { ...room.hub.buildVars, ...(hasDevkits && { PAGE_PLATFORM: 'win32' }) },
    },
    gameId: comet.id,
    kept,
  })
  const { page } = hub
  const signIn = (name: string) =>
    hub.ask('signIn', SessionHelper.intoDestructured(studio.signIn(memberNamed(world, name)))!)
  await signIn(ada.displayName)
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })
  await page.clock.install()

  return {
    studio,
    comet,
    ada,
    makeBuild,
    page,
    ask: hub.ask,
    signIn,
    /** The tracks whose builds are updated automatically. */
    followed,
    async countToolRuns(): Promise<number> {
      const { android, ios, nintendoSwitch, ps4, ps5, xbox } = room
      const runs = await Promise.all(
        [android, ios, nintendoSwitch, ps4, ps5, xbox].map((desk) => desk.runs()),
      )
      return runs.flat().length
    },
    /** Reloads the page at an address. */
    async open(address: string) {
      await page.goto(`${PAGE_URL}#${withIds(world, address)}`)
      await page.reload()
      await page.getByRole('navigation').first().waitFor()
      await page.evaluate(canGo)
    },
    /** Shows another page without a reload. */
    go: (address: string) => goTo(page, withIds(world, address)),
    /** Moves all clocks ahead, as if the laptop had been closed. */
    async pass(ms: number) {
      clock.turn(ms)
      await hub.ask('turnClock', ms)
      await page.clock.fastForward(ms)
    },
    /** Leaves the assistant open, with the whole conversation. */
    async talk(questions: number) {
      await pressFirst(page, 'AI Assistant')
      const box = page.getByRole('textbox', { name: /^Ask anything/ })
      for (let at = 0; at < questions; at++) {
        turnsOf(world).push(`Answer ${at}:\n\n${ANSWER}`)
        await box.click()
        await page.keyboard.insertText(`Question ${at}`)
        await page.keyboard.press('Enter')
        await page.getByText(`Answer ${at}:`).waitFor()
      }
    },
    weigh: async () => ({ ...(await weighPage(cdp)), ...(await hub.ask('weigh')) }),
    async stop() {
      await hub.stop()
      await studio.stop()
      await room.close()
    },
  }
}
export type BusyHub = Awaited<ReturnType<typeof startBusyHub>>
export type Weight = Awaited<ReturnType<BusyHub['weigh']>>

const ANSWER = `${'The build of last night starts **twice as fast**. '.repeat(5)}

| Level | Before | After |
| --- | --- | --- |
| Docks | 8.1 s | 4.0 s |
| Reef | 6.4 s | 3.3 s |

\`\`\`ts
const level = await load('Docks', { isQuick: true })
\`\`\`
`
