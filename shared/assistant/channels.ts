/** What the page asks of the assistant in the main process. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, list, nameOf, nothing, nullable, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { McpServerCodec } from '../frame/settings.ts'
import { ChatMessageCodec } from './chat.ts'

/** What the member looks at: `type` is such as "Channel" or "Crash". */
export const ViewContextCodec = record({ type: text, name: text, id: text }, 'ViewContext')

export const PromptCodec = record(
  { message: text, gameId: optional(text), context: nullable(ViewContextCodec) },
  'Prompt',
)
export type Prompt = TypeOf<typeof PromptCodec>

/** The whole answer. Only what the model itself has said has an id. */
export const FinishCodec = record({ content: text, id: optional(text) }, 'Finish')
export type Finish = TypeOf<typeof FinishCodec>

export const ToolUseCodec = record({ name: text, id: text }, 'ToolUse')
export type ToolUse = TypeOf<typeof ToolUseCodec>

/** Tools that are over stay until something else comes, since the model thinks about what they have told. */
const UsedToolCodec = record({ name: text, id: text, isOver: optional(boolean) }, 'UsedTool')
export type UsedTool = TypeOf<typeof UsedToolCodec>

/** Asks the member whether the model may use a tool of one of their servers. `input` is what the tool would be given. */
export const ToolQuestionCodec = record({ id: text, server: text, tool: text, input: text }, 'ToolQuestion')
export type ToolQuestion = TypeOf<typeof ToolQuestionCodec>

/** An answer so far, for a page that is loaded in the middle of it. */
export const AnswerUnderWayCodec = record(
  { text, tools: list(UsedToolCodec), question: optional(ToolQuestionCodec) },
  'AnswerUnderWay',
)
export type AnswerUnderWay = TypeOf<typeof AnswerUnderWayCodec>

const ForcedMessageCodec = record({ message: text }, 'ForcedMessage')

export const ConnectionStatus = Enum('DISCONNECTED', 'CONNECTING', 'CONNECTED', 'ERROR', 'RECONNECTING')

/** How the assistant stands with one of the member's MCP servers. */
export const MCPEventCodec = record(
  { mcp_server_id: text, status: nameOf(ConnectionStatus), message: optional(text) },
  'MCPEvent',
)
export type MCPEvent = TypeOf<typeof MCPEventCodec>

const PLACES = { root: '/module/ai', requests: '' }

export const aiChannel = channelTable(PLACES, {
  /**
   * Answers at once. The answer to the prompt comes through the publications, and ends with `onFinish` whatever
   * happens, unless the conversation is cleared. One prompt at a time: the pieces of two answers would mix.
   */
  sendPrompt: endpoint(PromptCodec),
  onReceivedText: publication(text),
  onToolUseStart: publication(ToolUseCodec),
  onToolUseEnd: publication(ToolUseCodec),
  onFinish: publication(FinishCodec),
  /** The answer waits until the member has answered. Null once they have. */
  onToolQuestion: publication(nullable(ToolQuestionCodec)),
  answerToolQuestion: endpoint(record({ id: text, isAllowed: boolean }, 'ToolAnswer')),
  /** Null while nothing is being answered. Whatever is published afterwards comes on top. */
  getAnswerUnderWay: endpoint(nothing, nullable(AnswerUnderWayCodec)),
  /** The hub's own tools, then those of the connected servers. */
  getAvailableToolNames: endpoint(nothing, list(text)),

  /** Comes back to every page as `onForceSendAIMessage`, and the open conversation sends it as a prompt. */
  forceSendAIMessage: endpoint(ForcedMessageCodec),
  onForceSendAIMessage: publication(ForcedMessageCodec),

  loadChatHistory: endpoint(nothing, list(ChatMessageCodec)),
  updateChatHistory: endpoint(record({ id: text, vote: nullable(oneOf(-1, 0, 1)) }, 'VoteUpdate')),
  /** Ends the answer under way, of which nothing more is published, and answers once the stored conversation is gone. */
  clearChatHistory: endpoint(),

  // The member's MCP servers. `addMCPServer` and `getMCPServerStatus` fail for an id that is known already, or not at
  // all. The others never fail: how a connection stands is told by `onMCPServerEvent`, except that it is being made.
  addMCPServer: endpoint(McpServerCodec),
  connectMCPServer: endpoint(McpServerCodec),
  disconnectMCPServer: endpoint(McpServerCodec),
  reconnectMCPServer: endpoint(McpServerCodec),
  removeMCPServer: endpoint(text),
  getMCPServerStatus: endpoint(McpServerCodec, MCPEventCodec),
  onMCPServerEvent: publication(MCPEventCodec),
})

/** Names that are taken though nobody serves or follows them. */
export const unusedAIChannel = channelTable(PLACES, {
  testTools: endpoint(),
  forceSetShowAIWindow: endpoint(),
  onForceSetShowAIWindow: publication(nothing),
})
