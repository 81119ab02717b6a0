import path from 'node:path'

import { afterEach, beforeEach } from 'vitest'

import type { BridgeOperations } from '../../shared/bridge/client.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { SessionManagerChannels } from '../../shared/session/channels.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import type { BrowserHub } from '../harness/browser-hub.ts'
import { openProxies } from '../harness/proxies-page.ts'
import type { ProxiesPage } from '../harness/proxies-page.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { makeFakeTool } from '../tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from '../tools/nimbrel-cli/place-nimbrel-cli.ts'

export interface HubWithProxies {
  studio: Studio
  hub: BrowserHub
  proxies: ProxiesPage
  /** The stand-in for the maker's tool. */
  tool: FakeTool
}

async function start(platform: NodePlatform): Promise<HubWithProxies> {
  const studio = await startStudio()
  let tool: FakeTool | null = null
  const hub = await startBrowserHub({
    platform,
    studio: { buildVars: studio.hubVars },
    async prepare({ paths }) {
      const libs = path.join(paths.app, 'libs')
      tool = await makeFakeTool(libs)
      await placeDiffer(libs)
    },
  })
  const proxies = await openProxies(hub.page)
  const { setSession } = proxies.operations<BridgeOperations<typeof SessionManagerChannels>>(
    'sessionManagerProxy.bridge',
  )
  await setSession(SessionHelper.intoDestructured(studio.signIn())!)
  return { studio, hub, proxies, tool: tool! }
}

/** Gives every test of a file a hub whose member is signed in, and a page that has nothing but the proxies. */
export function startForEachTest({ platform = 'linux' }: { platform?: NodePlatform } = {}) {
  let running: HubWithProxies | null = null
  beforeEach(async (context) => {
    context.skip(!hasBrowser, 'No browser is installed')
    running = await start(platform)
  })
  afterEach(async () => {
    await running?.hub.stop()
    await running?.studio.stop()
    running = null
  })
  return (): HubWithProxies => running!
}

export function accepted<A>(result: Result<unknown, A>): A {
  if (isLeft(result)) throw new Error(`Refused: ${JSON.stringify(result.left)}`)
  return result.right
}
