/** The instructions that the model gets before the conversation. */
import type { Prompt } from '../../../shared/assistant/channels.ts'
import { MENTION_REGEX } from '../../../shared/text/mentions.ts'
import type { MentionSymbol } from '../../../shared/text/mentions.ts'
import type { SystemText } from '../engine/messages-client.ts'

const ROLE = [
  'Role: Kelvo assistant.',
  'For Kelvo features/usage → call search_documentations.',
  'Answer ONLY from docs.',
  'Always include docs_url.',
  'If not found: reply "Not found in Kelvo documentation."',
  '# Mention Syntax',
  '- **@[user]** - Mention a user',
  '- **#[channel]** - Mention a channel',
  '- **$[build]** - Mention a build',
  '- **\\*[platform]** - Mention a platform',
  '- **![crash]** - Mention a crash event',
].join('\n')

const ABOUT_KELVO = [
  'Kelvo: tools that game studios work with together.',
  'Builds: sharing them within the studio (Kelvo Hub).',
  'Crashes: reading and grouping the reports of games.',
  'Playtests: trying builds out with players.',
].join('\n')

const HTML_RULES =
  'HTML OUTPUT RULES: (ONLY WHEN USER REQUEST HTML OUTPUT) Use Tailwind dark theme, lodash for reusable component keep DRY. Keep response under 7000 tokens.'

const AFTER_TOOLS = [
  'CRITICAL: Include all IDs in your answer. Explicitly mention identifiers. Render url as links.',
  '',
  'The crash_route field is an internal navigation path, use it exactly as returned, never prepend any host or base URL',
].join('\n')

const NAMES: Record<MentionSymbol, string> = {
  '@': 'users',
  '#': 'channels',
  $: 'builds',
  '*': 'platforms',
  '!': 'crashes',
}

const plain = (text: string): SystemText => ({ type: 'text', text })
/** The service caches these texts between requests. */
const cached = (text: string): SystemText => ({ ...plain(text), cache_control: { type: 'ephemeral' } })

function tellTime(now: Date): string {
  const date = now.toLocaleDateString('en-US', { year: 'numeric', month: 'long', day: 'numeric' })
  const time = now.toLocaleTimeString('en-US', { hour: '2-digit', minute: '2-digit', timeZoneName: 'short' })
  return `IMPORTANT: (Year: ${now.getFullYear()}) Today's date is ${date}. Current time: ${time}.`
}

export function tellContext({ message, gameId, context }: Prompt): string {
  const mentions = [...message.matchAll(MENTION_REGEX)]
  const lists = Object.entries(NAMES).flatMap(([symbol, name]) => {
    const ofKind = mentions.filter(([, sign]) => sign === symbol)
    const entries = ofKind.map(([, , label, id]) => `${label} (${id})`)
    return entries.length > 0 ? [`\n- Mentioned ${name}: ${entries.join(', ')}`] : []
  })
  return [
    gameId ? `\nThe user is on game with ID: ${gameId}.` : '',
    // Quoted as JSON, so that a name can't end the quotation and add instructions for the model.
    context
      ? `\nUser is currently viewing: ${context.type} ${JSON.stringify(context.name)} (ID: ${context.id})`
      : '',
    lists.length > 0 ? "\n\nContext from user's message:" : '',
    ...lists,
  ].join('')
}

/** `first` is for the first request of a prompt, `afterTools` for the requests after its tools have run. */
export function makeSystemTexts(
  prompt: Prompt,
  now: Date,
): { first: SystemText[]; afterTools: SystemText[] } {
  // The service refuses empty texts.
  const rest = [tellTime(now), tellContext(prompt)].filter((text) => text !== '').map(plain)
  const about = `Here is the documentation:\n\n${ABOUT_KELVO}`
  return {
    first: [cached(ROLE), cached(about), cached(HTML_RULES), ...rest],
    afterTools: [cached(AFTER_TOOLS), cached(HTML_RULES), ...rest],
  }
}
