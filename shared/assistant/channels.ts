/** The assistant's channels between the page and the main process. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, list, nameOf, nothing, nullable, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { McpServerSettingCodec } from '../frame/settings.ts'
import { ChatMessageCodec } from './chat.ts'

/** What the member is viewing. `type` is, for example, "Channel" or "Crash". */
export const ViewContextCodec = record({ type: text, name: text, id: text }, 'ViewContext')

export const PromptCodec = record(
  { message: text, gameId: optional(text), context: nullable(ViewContextCodec) },
  'Prompt',
)
export type Prompt = TypeOf<typeof PromptCodec>

/** The whole answer. Has an id only if the model wrote it. */
export const FinishCodec = record({ content: text, id: optional(text) }, 'Finish')
export type Finish = TypeOf<typeof FinishCodec>

export const ToolUseCodec = record({ name: text, id: text }, 'ToolUse')
export type ToolUse = TypeOf<typeof ToolUseCodec>

/** Finished tools stay listed until the next text or tool, because the model is still thinking about their results. */
const UsedToolCodec = record({ name: text, id: text, isOver: optional(boolean) }, 'UsedTool')
export type UsedTool = TypeOf<typeof UsedToolCodec>

/** Asks the member whether the model may use a tool of one of their servers. `input` is what the tool would get. */
export const ToolQuestionCodec = record({ id: text, server: text, tool: text, input: text }, 'ToolQuestion')
export type ToolQuestion = TypeOf<typeof ToolQuestionCodec>

/** The answer so far, for a page that loads in the middle of it. */
export const AnswerUnderWayCodec = record(
  { text, tools: list(UsedToolCodec), question: optional(ToolQuestionCodec) },
  'AnswerUnderWay',
)
export type AnswerUnderWay = TypeOf<typeof AnswerUnderWayCodec>

const ForcedMessageCodec = record({ message: text }, 'ForcedMessage')

export const ConnectionStatus = Enum('DISCONNECTED', 'CONNECTING', 'CONNECTED', 'ERROR', 'RECONNECTING')

/** The connection status of one of the member's MCP servers. */
export const MCPEventCodec = record(
  { mcp_server_id: text, status: nameOf(ConnectionStatus), message: optional(text) },
  'MCPEvent',
)
export type MCPEvent = TypeOf<typeof MCPEventCodec>

const PLACES = { root: '/module/ai', requests: '' }

export const aiChannel = channelTable(PLACES, {
  /**
   * Returns at once. The answer arrives through the publications and always ends with `onFinish`, unless the
   * conversation is cleared. Send one prompt at a time, or the pieces of two answers would mix.
   */
  sendPrompt: endpoint(PromptCodec),
  onReceivedText: publication(text),
  onToolUseStart: publication(ToolUseCodec),
  onToolUseEnd: publication(ToolUseCodec),
  onFinish: publication(FinishCodec),
  /** The assistant pauses until the member has answered this question. Null once they have. */
  onToolQuestion: publication(nullable(ToolQuestionCodec)),
  answerToolQuestion: endpoint(record({ id: text, isAllowed: boolean }, 'ToolAnswer')),
  /** Null while nothing is being answered. Later publications continue this text. */
  getAnswerUnderWay: endpoint(nothing, nullable(AnswerUnderWayCodec)),
  /** The hub's own tools, then those of the connected servers. */
  getAvailableToolNames: endpoint(nothing, list(text)),

  /** Sent to every page as `onForceSendAIMessage`. The open conversation sends it as a prompt. */
  forceSendAIMessage: endpoint(ForcedMessageCodec),
  onForceSendAIMessage: publication(ForcedMessageCodec),

  loadChatHistory: endpoint(nothing, list(ChatMessageCodec)),
  updateChatHistory: endpoint(record({ id: text, vote: nullable(oneOf(-1, 0, 1)) }, 'VoteUpdate')),
  /** Cancels the answer in progress, without any further event. Returns once the stored conversation is deleted. */
  clearChatHistory: endpoint(),

  // The member's MCP servers. `addMCPServer` fails for an id that is in use, `getMCPServerStatus` for an unknown one.
  // The others never fail. `onMCPServerEvent` reports every change of a connection, except that the hub begins to
  // connect.
  addMCPServer: endpoint(McpServerSettingCodec),
  connectMCPServer: endpoint(McpServerSettingCodec),
  disconnectMCPServer: endpoint(McpServerSettingCodec),
  reconnectMCPServer: endpoint(McpServerSettingCodec),
  removeMCPServer: endpoint(text),
  getMCPServerStatus: endpoint(McpServerSettingCodec, MCPEventCodec),
  onMCPServerEvent: publication(MCPEventCodec),
})

/** Reserved names: nothing handles or listens to these channels. */
export const unusedAIChannel = channelTable(PLACES, {
  testTools: endpoint(),
  forceSetShowAIWindow: endpoint(),
  onForceSetShowAIWindow: publication(nothing),
})
