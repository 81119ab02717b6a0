import { t } from '../../../texts/texts.ts'
import { FailureNotice } from '../../corelib/messages/common-error.tsx'
import type { CommonErrorProps } from '../../corelib/messages/common-error.tsx'
import { getCommonErrorTitle, getFailureKind, messageKeys } from '../../corelib/messages/failure-kind.ts'

export { getCommonErrorTitle }
export { getIAMErrorTranslation } from '../../corelib/messages/common-error.tsx'

/** A plain string, unlike the core kit's. It is empty when the reply could not be read. */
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
  // One line has no title, which otherwise says it all.
  return <FailureNotice {...props} title={title} message={message || (props.onlyMessage && title)} />
}
