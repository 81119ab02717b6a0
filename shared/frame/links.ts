/** Links with the hub's own URL scheme, and how they reach the page. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { anything, boolean, nothing, nullable, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** What the page should open for a link. */
export const RedirectCommandCodec = record(
  {
    /** Empty if the link contains no game. */
    gameId: text,
    versionId: nullable(text),
    buildId: nullable(text),
    channelId: nullable(text),
    trackId: nullable(text),
    download: boolean,
    deploy: boolean,
    play: boolean,
    share: boolean,
    namespace: nullable(text),
    refetchTenantStatus: boolean,
    /** The page only handles the values of `RedirectTo`. */
    redirectTo: nullable(text),
    /** The issue and event of a crash. Both are missing in commands that an older hub has stored. */
    issueId: optional(text),
    eventId: optional(text),
  },
  'RedirectCommand',
)
export type RedirectCommand = TypeOf<typeof RedirectCommandCodec>

export const RedirectTo = { build: 'build', channel: 'channel', selectNamespace: 'selectNamespace' } as const

export const NimbrelProtocolChannels = channelTable('/module/nimbrelProtocol', {
  /** Returns the scheme with its colon, or null if the hub doesn't handle links. */
  getProtocol: endpoint(nothing, nullable(text)),
  /** Sends all links that are not redirect commands, such as the one that ends a sign-in. */
  onCall: publication(text),
})

export const CommandQueueMapChannels = channelTable('/module/CommandQueue/redirectPage', {
  peek: endpoint(nothing, nullable(RedirectCommandCodec)),
  pop: endpoint(nothing, nullable(RedirectCommandCodec)),
  onCall: publication(RedirectCommandCodec),
})

export const DeeplinkManagerChannels = channelTable('/module/deeplinkManager', {
  /** Asks for the link that started the hub. The page calls this once it listens for links. */
  initiateDeeplink: endpoint(anything),
})
