/** Client for the studio's assistant service. Requests are sent as the signed-in member. */
import Anthropic from '@anthropic-ai/sdk'

import type { Fetch } from '../../../shared/request/api-param.ts'
import { createSignedFetch } from '../../../shared/request/signing.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import type { Session } from '../../../shared/session/session.ts'
import type { Machine } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'

export type ModelMessage = Anthropic.Message
export type ModelTurn = Anthropic.MessageParam
export type SystemText = Anthropic.TextBlockParam
export type OfferedTool = Anthropic.Tool

const MAX_RETRIES = 4
const MAX_TOKENS = 8192
/** The service sends pings while a model thinks, so a silent connection is dead. */
const SILENCE_LIMIT_MS = 60_000
const BRIEF_MODEL = 'claude-3-5-haiku-20241022'

interface ServiceAddress {
  baseUrl: string
  session: Session & { namespace: string }
  /** Called when the service has refused the session's token. Null if there is no new one. */
  renewToken(): Promise<string | null>
  machine: Pick<Machine, 'fetch' | 'clock'>
  /** Cancels all requests. */
  signal: AbortSignal
}

export interface ModelQuestion {
  model: string
  system: SystemText[]
  messages: ModelTurn[]
  /** Missing in the last round, so that the model has to answer. */
  tools?: OfferedTool[]
}

export interface MessagesClient {
  /** Calls `onText` with each piece of text, then resolves with the whole message. */
  stream(question: ModelQuestion, onText: (piece: string) => void): Promise<ModelMessage>
  /** Answers a simple question with a small, fast model. */
  askBriefly(question: string): Promise<string>
}

const log = (level: string) => (message: string) =>
  assistantLogger({ scope: 'AnthropicAIClient', message: `${level} ${message}` })

/** The library also sends headers and keys that environment variables set for other services. Only these may pass. */
const OWN_HEADERS = /^(accept|anthropic-.+|content-type|user-agent|x-stainless-.+)$/i

function sendAs(token: string, machine: ServiceAddress['machine']): Fetch {
  const send = createSignedFetch(token, machine)
  return (target, options) => {
    const headers = [...new Headers(options?.headers)].filter(([name]) => OWN_HEADERS.test(name))
    headers.push(['authorization', `Bearer ${token}`], ['x-api-key', token])
    return send(target, { ...options, headers })
  }
}

/** After the computer has slept, the token may have expired before the hub could renew it. */
function sendAsMember({ session, renewToken, machine }: Omit<ServiceAddress, 'baseUrl' | 'signal'>): Fetch {
  let send = sendAs(session.access_token, machine)
  return async (target, options) => {
    const reply = await send(target, options)
    const token = reply.status === StatusCodes.UNAUTHORIZED ? await renewToken() : null
    if (token === null) return reply
    await reply.body?.cancel()
    send = sendAs(token, machine)
    return send(target, options)
  }
}

/** The index of the tool that made the service refuse a request, or NaN. */
const findRefusedTool = (error: unknown): number => Number(/\btools\.(\d+)\./.exec(String(error))?.[1])

export function makeMessagesClient({ baseUrl, signal, ...member }: ServiceAddress): MessagesClient {
  const client = new Anthropic({
    apiKey: member.session.access_token,
    baseURL: `${baseUrl}/ai/namespaces/${member.session.namespace}`,
    maxRetries: MAX_RETRIES,
    timeout: SILENCE_LIMIT_MS,
    streamIdleTimeout: SILENCE_LIMIT_MS,
    // Every retry passes here, so each one gets its own signature.
    fetch: sendAsMember(member),
    // Only the first argument is logged. The others hold headers and the whole conversation.
    logger: { error: log('error'), warn: log('warn'), info: log('info'), debug: log('debug') },
    logLevel: 'info',
    openTelemetry: false,
    // The library refuses to run in a browser, and tests of the page run the main process next to a window.
    dangerouslyAllowBrowser: true,
  })
  /**
   * Tools that the service has refused. Members' servers offer all sorts of tools, and one bad tool must not block
   * every answer.
   */
  const refusedTools = new Set<string>()

  async function stream(question: ModelQuestion, onText: (piece: string) => void): Promise<ModelMessage> {
    const tools = question.tools?.filter(({ name }) => !refusedTools.has(name))
    const asked = { ...question, ...(tools && { tools }), max_tokens: MAX_TOKENS }
    try {
      return await client.messages.stream(asked, { signal }).on('text', onText).finalMessage()
    } catch (error) {
      const refused = tools?.[findRefusedTool(error)]
      if (!refused) throw error
      log('warn')(`The tool ${refused.name} is left out: ${String(error)}`)
      refusedTools.add(refused.name)
      return stream(question, onText)
    }
  }

  return {
    stream,
    async askBriefly(question) {
      const messages: ModelTurn[] = [{ role: 'user', content: question }]
      const { content } = await client.messages.create(
        { model: BRIEF_MODEL, max_tokens: 10, messages },
        { signal },
      )
      return content[0]?.type === 'text' ? content[0].text : ''
    },
  }
}
