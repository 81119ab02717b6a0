/** The error messages that a member gets in place of an answer. */
import { buildSettings } from '../../../shared/build-settings.ts'

/** The studio has used up its requests for this month. */
const LIMIT_EXCEEDS = 429

function statusOf(error: unknown): number | undefined {
  const { status, message = '' } = (error ?? {}) as { status?: number; message?: string }
  return status ?? Number(/(\d+)\s/.exec(message)?.[1])
}

function limitText(now: Date): string {
  const reset = new Date(now.getFullYear(), now.getMonth() + 1, 1)
  const date = reset.toLocaleDateString('en-US', { year: 'numeric', month: 'long', day: 'numeric' })
  const { email } = buildSettings.support
  return [
    "I've reached the usage limit for this namespace this month.",
    `Access will reset on ${date}.`,
    '',
    'If you need more access,',
    `contact [${email}](mailto:${email})`,
  ].join('\n')
}

export const failureText = (error: unknown, now: Date): string =>
  statusOf(error) === LIMIT_EXCEEDS
    ? limitText(now)
    : 'Sorry, I encountered an error while processing your request. Please try again.'
