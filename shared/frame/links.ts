/** Links of the hub's own URL scheme, on their way to the page. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { anything, boolean, nothing, nullable, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** What a link asks the page to open. */
export const RedirectCommandCodec = record(
  {
    /** Empty when the link names no game. */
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
    /** The page acts on the values of `RedirectTo`. */
    redirectTo: nullable(text),
    /** Of a crash. Commands that an older hub has stored have none. */
    issueId: optional(text),
    eventId: optional(text),
  },
  'RedirectCommand',
)
export type RedirectCommand = TypeOf<typeof RedirectCommandCodec>

export const RedirectTo = { build: 'build', channel: 'channel', selectNamespace: 'selectNamespace' } as const

export const NimbrelProtocolChannels = channelTable('/module/nimbrelProtocol', {
  /** The scheme with its colon, or null when the hub handles no links. */
  getProtocol: endpoint(nothing, nullable(text)),
  /** The text of every link that is no redirect command, such as the return from a sign-in. */
  onCall: publication(text),
})

export const CommandQueueMapChannels = channelTable('/module/CommandQueue/redirectPage', {
  peek: endpoint(nothing, nullable(RedirectCommandCodec)),
  pop: endpoint(nothing, nullable(RedirectCommandCodec)),
  onCall: publication(RedirectCommandCodec),
})

export const DeeplinkManagerChannels = channelTable('/module/deeplinkManager', {
  /** A page that listens asks for the link with which the hub was started. */
  initiateDeeplink: endpoint(anything),
})
