import { t } from '../../../texts/texts.ts'
import { FailureNotice } from '../../corelib/messages/common-error.tsx'
import type { CommonErrorProps } from '../../corelib/messages/common-error.tsx'
import { getCommonErrorTitle, getFailureKind, messageKeys } from '../../corelib/messages/failure-kind.ts'

export { getCommonErrorTitle }
export { getIAMErrorTranslation } from '../../corelib/messages/common-error.tsx'

/** Returns a plain string, unlike the core kit's function. Empty for a reply that could not be decoded. */
export function getCommonFetchErrorMessage(error: unknown, label = ''): string {
  const kind = getFailureKind(error)
  if (kind === 'decode') return t('common.decodeResponseFailedMessage')
  if (kind === 'notFound') return label + withoutTags(t('common.dataNotFoundMessage', { label: '' }))
  return t(messageKeys[kind])
}

const withoutTags = (text: string) => text.replaceAll(/<[^>]*>/g, '')

export function CommonError({ error, label, ...props }: CommonErrorProps) {
  const title = getCommonErrorTitle(error)
  const message = getCommonFetchErrorMessage(error, label)
  // With `onlyMessage` no title is shown, so the title's text replaces an empty message.
  return <FailureNotice {...props} title={title} message={message || (props.onlyMessage && title)} />
}
