/** Answers the member's questions with the studio's own data, and with the tools of their MCP servers. */
import path from 'node:path'

import { aiChannel, unusedAIChannel } from '../../shared/assistant/channels.ts'
import type { Publication } from '../../shared/bridge/channels.ts'
import { isServerOf, SETTING_STATE_KEY, readAppSetting } from '../../shared/frame/settings.ts'
import { dataDirPaths } from '../frame/data-folders/data-dir-paths.ts'
import type { Feature, Hub } from '../frame/hub.ts'
import { assistantLogger } from '../frame/logs/logs.ts'
import { stateManager } from '../frame/named-states/named-states.ts'
import { followMember, sessionManager, whenStudioChanges } from '../frame/session/session.ts'
import { makeChatHistory } from './chat-history.ts'
import { makeEngine } from './engine/engine.ts'
import { makeToolRunner } from './engine/tool-runner.ts'
import { makeMcpServers } from './mcp/servers.ts'
import type { McpServers } from './mcp/servers.ts'

/** Writes a failure to the log, since no caller awaits this work. */
async function quietly(scope: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (error) {
    assistantLogger({ scope, message: { error } })
  }
}

/** Connects the stored servers of the member who has signed in, and disconnects all others. */
function followOwner(hub: Hub, servers: McpServers): (userId: string | null) => Promise<void> {
  let present: object | null = null

  return async (userId) => {
    const visit = (present = {})
    await servers.removeAll()
    if (!userId) return
    const stored = await hub.use(stateManager).loadPersistentNamedState({ key: [SETTING_STATE_KEY] })
    if (visit !== present) return
    const { mcpServers } = readAppSetting(stored._tag === 'Right' ? stored.right : null)
    for (const server of mcpServers.filter(isServerOf(userId))) if (server.isEnabled) servers.add(server)
    await servers.connectAll()
  }
}

export const assistantFeature: Feature = {
  name: 'assistant',
  channels: [aiChannel, unusedAIChannel],
  start(hub) {
    const { bridge, machine } = hub
    const toAllPages = <Payload>(publication: Publication<Payload>) => {
      const publisher = bridge.makePublisher(publication)
      return (payload: Payload) => publisher.sendToAll(payload)
    }
    const servers = makeMcpServers({ machine, tell: toAllPages(aiChannel.onMCPServerEvent) })
    const history = makeChatHistory({
      folder: path.join(hub.use(dataDirPaths).getUserDataDir(), 'persist'),
      clock: machine.clock,
    })
    const tools = makeToolRunner(hub, servers)
    const engine = makeEngine({
      hub,
      history,
      tools,
      page: {
        onText: toAllPages(aiChannel.onReceivedText),
        onToolStart: toAllPages(aiChannel.onToolUseStart),
        onToolEnd: toAllPages(aiChannel.onToolUseEnd),
        onFinish: toAllPages(aiChannel.onFinish),
        onToolQuestion: toAllPages(aiChannel.onToolQuestion),
      },
    })
    bridge.bindEndpoints(aiChannel, {
      // Returns at once. The answer reaches the page through the publications.
      sendPrompt: (prompt) => void quietly('sendPrompt', () => engine.sendPrompt(prompt)),
      getAnswerUnderWay: engine.underWay,
      answerToolQuestion: engine.answerToolQuestion,
      getAvailableToolNames: async () => (await tools.list()).map(({ name }) => name),
      forceSendAIMessage: toAllPages(aiChannel.onForceSendAIMessage),
      loadChatHistory: engine.loadChatHistory,
      updateChatHistory: ({ id, vote }) =>
        history.change((messages) =>
          messages.map((message) => (message.id === id ? { ...message, vote } : message)),
        ),
      clearChatHistory: engine.clearChatHistory,
      addMCPServer: servers.add,
      connectMCPServer: ({ id }) => void quietly('connect', () => servers.find(id).connect()),
      disconnectMCPServer: ({ id }) => void quietly('disconnect', () => servers.find(id).disconnect()),
      reconnectMCPServer: ({ id }) => void quietly('restart', () => servers.find(id).restart()),
      // Waits until the server has ended: a changed server is added again under the same id.
      removeMCPServer: (id) => quietly('remove', () => servers.remove(id)),
      getMCPServerStatus: ({ id }) => servers.statusOf(id),
    })
    hub.onStop(history.close)
    // A server program that ignores the request to exit is killed after four seconds.
    hub.onStop(servers.disconnectAll, { patienceMs: 5000 })
    const clearChat = () => void quietly('clearChatHistory', engine.clearChatHistory)
    const connectServers = followOwner(hub, servers)
    const session = hub.use(sessionManager)
    // One studio's data must not reach another, so each studio begins with an empty conversation.
    whenStudioChanges(session, clearChat)
    let isStart = true
    followMember(session, (userId) => {
      // The next member must not read the conversation of this one. After a restart the same member continues it.
      if (!userId || !isStart) clearChat()
      isStart = false
      void quietly('connectStoredServers', () => connectServers(userId))
    })
  },
}
