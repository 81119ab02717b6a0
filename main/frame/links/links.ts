/** Receives links of the hub's URL scheme, however the system delivers them, and passes them to the page. */
import { silentUrlBuilder } from '../../../shared/text/urls.ts'
import {
  CommandQueueMapChannels,
  DeeplinkManagerChannels,
  NimbrelProtocolChannels,
} from '../../../shared/frame/links.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { openedUrls, secondStarts } from '../held-calls.ts'
import type { Feature } from '../hub.ts'
import { uiWrapper } from '../window/window.ts'
import { makeCommandQueueMapMainIpc } from './command-queue.ts'
import type { CommandQueue } from './command-queue.ts'
import { isRedirectLink, readRedirectLink } from './redirect-link.ts'
import { makeDeeplinkManager } from './start-link.ts'
import { makeModule, parseSchemeUrl, tryEmitFirstNimbrelUrlFromStringArray } from './url-scheme.ts'
import type { NimbrelProtocolModule } from './url-scheme.ts'

export { parseSchemeUrl, removeAsDefaultProtocolClient, setAsDefaultProtocolClient } from './url-scheme.ts'

function makeIpc(bridge: MainBridge, module: NimbrelProtocolModule | null, queue: CommandQueue): void {
  bridge.bindEndpoints(NimbrelProtocolChannels, { getProtocol: () => module?.protocol ?? null })
  const onCall = bridge.makePublisher(NimbrelProtocolChannels.onCall)
  module?.events.subscribe('call', (text) => {
    const link = silentUrlBuilder(text)
    if (!link) return
    if (!isRedirectLink(link)) return onCall.sendToAll(text)
    const command = readRedirectLink(link)
    if (command) queue.enqueue(command)
  })
}

export const linksFeature: Feature = {
  name: 'links',
  channels: [CommandQueueMapChannels, DeeplinkManagerChannels, NimbrelProtocolChannels],
  start(hub) {
    const { appVars, bridge, machine, shell } = hub
    const { commandQueue, redirectPagePublisher } = makeCommandQueueMapMainIpc(bridge)
    const queue = commandQueue.redirectPage
    const schemeUrl = parseSchemeUrl(appVars)
    const module = schemeUrl && makeModule(shell, appVars, schemeUrl)
    makeIpc(bridge, module, queue)
    module?.init()

    /** Also shows the window, which may be hidden in the tray. */
    const handle = (texts: readonly string[]) => {
      if (module) tryEmitFirstNimbrelUrlFromStringArray(module, texts)
      hub.use(uiWrapper).showWindow()
    }
    hub.use(openedUrls).answer((url) => (hub.isQuitting() ? hub.startAgain([url]) : handle([url])))
    hub.use(secondStarts).answer((args) => (hub.isQuitting() ? hub.startAgain(args.slice(1)) : handle(args)))

    const announce = redirectPagePublisher.sendToAll
    // macOS passes links as events. There, the command line contains a link only if it was opened while the hub was
    // quitting, so that the hub has restarted.
    const startLink =
      module && machine.platform !== 'linux'
        ? makeDeeplinkManager({ module, queue, announce, args: shell.args })
        : null
    bridge.bindEndpoints(DeeplinkManagerChannels, {
      initiateDeeplink() {
        startLink?.initiateDeeplink()
        return null
      },
    })
  },
}
