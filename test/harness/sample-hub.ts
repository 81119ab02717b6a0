/**
 * Starts a studio and a hub. Its members can use the hub's page one after another:
 *
 *   const desk = await startSampleHub()
 *   await desk.openAs('Luis Ferreira', '/games/{Comet}/channels/discover')
 *   await desk.page.getByText('Nightly').click()
 *   await desk.stop()
 */
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import { startBrowserHub } from './browser-hub.ts'
import type { BrowserHubOptions } from './browser-hub.ts'
import { signInAs } from './sign-in-as.ts'

export interface SampleHubOptions extends BrowserHubOptions {
  /** Fills the studio. By default with the data of the sample studio. */
  fill?: (studio: Studio) => unknown
}

export async function startSampleHub(options: SampleHubOptions = {}) {
  const { fill = (one) => fillSampleStudio(one, { hasBanner: false }), ...hubOptions } = options
  const studio = await startStudio()
  fill(studio)
  const running = await startBrowserHub({ studio: { buildVars: studio.hubVars }, ...hubOptions })
  const signIn = (name: string) => signInAs(name, running.hub, studio)

  /** Reloads the page at an address. Names in braces are replaced by ids. */
  async function open(address: string): Promise<void> {
    await running.page.goto(`${PAGE_URL}#${withIds(studio.world, address)}`)
    await running.page.reload()
  }
  return {
    studio,
    running,
    /** No longer valid after the hub was restarted. */
    page: running.page,
    signIn,
    open,
    async openAs(name: string, address: string): Promise<void> {
      await signIn(name)
      await open(address)
    },
    async stop(): Promise<void> {
      await running.stop()
      await studio.stop()
    },
  }
}
export type SampleHub = Awaited<ReturnType<typeof startSampleHub>>

interface DevkitOptions extends SampleHubOptions {
  /** Turns on the feature that sends builds to several devkits at once. */
  sendsToMany?: boolean
}

/**
 * Starts a hub with devkits of every platform. The page believes to be on Windows, because cards offer devkits only
 * there.
 */
export async function startHubWithDevkits({ sendsToMany = true, ...options }: DevkitOptions = {}) {
  const room = await openTestRoom()
  const sample = await startSampleHub({
    ...options,
    ...room.hub,
    env: { ...room.hub.env, KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: String(sendsToMany), ...options.env },
    buildVars: { ...room.hub.buildVars, PAGE_PLATFORM: 'win32', ...options.buildVars },
  })
  return {
    ...sample,
    room,
    async stop(): Promise<void> {
      await sample.stop()
      await room.close()
    },
  }
}
export type HubWithDevkits = Awaited<ReturnType<typeof startHubWithDevkits>>
