/** Links of the hub's own URL scheme, on their way to the page. */
import { endpoint, publication } from '../bridge/channels.ts'
import { anything, boolean, nothing, nullable, record, text } from '../core/codec.ts'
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
  },
  'RedirectCommand',
)
export type RedirectCommand = TypeOf<typeof RedirectCommandCodec>

export const RedirectTo = { build: 'build', selectNamespace: 'selectNamespace' } as const

export const NimbrelProtocolChannels = {
  /** The scheme with its colon, or null when the hub handles no links. */
  getProtocol: endpoint('/module/nimbrelProtocol/bridge/getProtocol', nothing, nullable(text)),
  /** The text of every link that is no redirect command, such as the return from a sign-in. */
  onCall: publication('/module/nimbrelProtocol/pubsub/onCall', text),
}

const REDIRECT_PAGE = '/module/CommandQueue/redirectPage/'

export const CommandQueueMapChannels = {
  peek: endpoint(`${REDIRECT_PAGE}bridge/peek`, nothing, nullable(RedirectCommandCodec)),
  pop: endpoint(`${REDIRECT_PAGE}bridge/pop`, nothing, nullable(RedirectCommandCodec)),
  onCall: publication(`${REDIRECT_PAGE}pubsub/onCall`, RedirectCommandCodec),
}

export const DeeplinkManagerChannels = {
  /** A page that listens asks for the link with which the hub was started. */
  initiateDeeplink: endpoint('/module/deeplinkManager/bridge/initiateDeeplink', anything, nothing),
}
