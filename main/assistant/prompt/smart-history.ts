/** Chooses which earlier messages the model gets: the last two after a change of topic, else as many as fit. */
import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { HELP_MESSAGE } from './help-text.ts'

type Line = Pick<ChatMessage, 'role' | 'content'>

const COMPARED = 3
const LEAST_OVERLAP = 0.2
const KEPT_OF_OTHER_TOPIC = 2
const MOST_TOKENS = 4000
const CHARACTERS_PER_TOKEN = 4
const QUOTED_CHARACTERS = 200

// Shorter words are skipped anyway.
const STOP_WORDS = new Set([
  'with',
  'this',
  'that',
  'from',
  'what',
  'when',
  'where',
  'which',
  'could',
  'would',
  'should',
])

const keywordsOf = (text: string): string[] =>
  text
    .toLowerCase()
    .replace(/[^\w\s]/g, ' ')
    .split(/\s+/)
    .filter((word) => word.length > 3 && !STOP_WORDS.has(word))

function isOtherTopic(message: string, earlier: readonly Line[]): boolean {
  const words = keywordsOf(message)
  const before = new Set(keywordsOf(earlier.map(({ content }) => content).join(' ')))
  const known = words.filter((word) => before.has(word)).length
  return words.length === 0 || known / words.length < LEAST_OVERLAP
}

/** Lets the model decide, with "yes" or "no". */
const relatedQuestion = (message: string, earlier: readonly Line[]): string =>
  [
    'Previous conversation:',
    ...earlier.map(({ role, content }) => `${role}: ${content.slice(0, QUOTED_CHARACTERS).toWellFormed()}`),
    '',
    `New message: "${message}"`,
    '',
    'Is this new message related to the previous conversation context? Answer only "yes" or "no".',
  ].join('\n')

function newestThatFit(earlier: readonly Line[]): readonly Line[] {
  let tokens = 0
  const tooOld = earlier.findLastIndex(({ content }) => {
    tokens += Math.ceil(content.length / CHARACTERS_PER_TOKEN)
    return tokens > MOST_TOKENS
  })
  return earlier.slice(tooOld + 1)
}

export async function buildSmartHistory(
  message: string,
  recent: readonly Line[],
  askModel: (question: string) => Promise<string>,
): Promise<Line[]> {
  const earlier = recent.filter(({ role, content }) => {
    const isHelp = content === HELP_MESSAGE || (role === 'user' && content.trim() === '/help')
    // The service would refuse every prompt with a blank message until the conversation is cleared.
    return !isHelp && content.trim() !== ''
  })
  const newest = earlier.slice(-COMPARED)
  const isRelated =
    earlier.length > 0 &&
    !isOtherTopic(message, newest) &&
    (await askModel(relatedQuestion(message, newest)).then(
      (answer) => answer.toLowerCase().includes('yes'),
      () => true,
    ))
  const kept = isRelated ? newestThatFit(earlier) : earlier.slice(-KEPT_OF_OTHER_TOPIC)
  // The service refuses a conversation that begins with an answer.
  const begin = kept.findIndex(({ role }) => role === 'user')
  const lines = [...(begin === -1 ? [] : kept.slice(begin)), { role: 'user' as const, content: message }]
  return lines.map(({ role, content }) => ({ role, content }))
}
