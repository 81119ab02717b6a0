/*
 * Turns errors from reading a test-result file into texts for members. The signature in an error's
 * `load` is the key to a table of title and subtitle keys, which `getParseFileErrorMessage`
 * translates into a pair. The tooltip helper builds on that function and shows its text behind a
 * warning icon. A new kind of error therefore needs a row in the table, or it counts as unknown.
 */
import { useId } from 'react'
import type { ReactNode } from 'react'

import {
  EmptyBodyTestResultError,
  EmptyFooterTestResultError,
  EmptyHeaderTestResultError,
  InvalidAutomatedTestFooterError,
  ParseBodyTestResultError,
  ParseHeaderTestResultError,
  TestResultEmptyError,
  UnsupportedEncodingError,
} from '../../../../shared/api/test-results/errors.ts'
import type { ErrorRecord } from '../../../../shared/core/errors.ts'
import { PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import { WarningIcon } from '../../../icons/core/core-icons.ts'
import { RichText, t } from '../../../texts/texts.ts'

/**
 * Both parts are already translated and ready to render.
 */
type Message = [title: ReactNode, subtitle: ReactNode]

/** Title and subtitle of each error. A subtitle may contain a line break. */
const texts = {
  [TestResultEmptyError.signature]: ['commonError.emptyFile', 'commonError.emptyFileInfo'],
  [EmptyHeaderTestResultError.signature]: ['commonError.invalidHeader', 'commonError.emptyHeaderInfo'],
  [ParseHeaderTestResultError.signature]: ['commonError.invalidHeader', 'commonError.invalidHeaderInfo'],
  [ParseBodyTestResultError.signature]: ['commonError.invalidJsonBody', 'commonError.invalidJsonBodyInfo'],
  [EmptyBodyTestResultError.signature]: ['commonError.invalidBody', 'commonError.invalidBodyInfo'],
  [EmptyFooterTestResultError.signature]: ['commonError.emptyFooter', 'commonError.emptyFooterInfo'],
  [UnsupportedEncodingError.signature]: [
    'commonError.encodingNotSupported',
    'commonError.encodingNotSupportedInfo',
  ],
  [InvalidAutomatedTestFooterError.signature]: [
    'automatedTestPage.invalidFooter',
    'automatedTestPage.invalidFooterInfo',
  ],
} as const

/** Title and subtitle for a test-result file that could not be read. Undefined for all other errors. */
export function getParseFileErrorMessage({ load }: ErrorRecord): Message | undefined {
  // Has to come before the lookup: it narrows the signature to the table's keys, and destructuring
  // a missing row would throw.
  if (!isKnown(load.sign)) return undefined
  const [title, subtitle] = texts[load.sign]
  // The subtitle is an element inside an array, so it carries a `key` in case a caller renders the
  // pair as a list.
  return [t(title), <RichText key="subtitle" i18nKey={subtitle} components={{ 1: <br /> }} />]
}

/**
 * `hasOwn` ignores inherited names. With `in`, a signature such as "toString" would count as
 * known.
 */
const isKnown = (sign: string): sign is keyof typeof texts => Object.hasOwn(texts, sign)

/** A warning icon with a tooltip. Renders nothing without an error. */
export const getParseErrorMessageTooltip = (error: ErrorRecord | null | undefined): ReactNode =>
  error && <ParseErrorFlag error={error} />

/**
 * A component of its own because `useId` is a hook, while the helper above is a plain function
 * that callers may call conditionally. The id ties the icon to its tooltip and differs for each
 * instance, so several icons can stand on one page. `tabIndex` lets keyboard users reach the icon.
 */
function ParseErrorFlag({ error }: { error: ErrorRecord }) {
  const id = useId()
  return (
    <>
      <span data-for={id} tabIndex={0} role="img" aria-label="Warning">
        <WarningIcon size={16} />
      </span>
      <PopupTooltip id={id}>{getFlagText(error)}</PopupTooltip>
    </>
  )
}

/**
 * Index 1 is the subtitle of the pair. For an error outside the table the pair is undefined, and
 * so is the result.
 */
const getFlagText = (error: ErrorRecord): ReactNode =>
  error.load.sign === ParseHeaderTestResultError.signature
    ? t('commonError.invalidJsonBody')
    : getParseFileErrorMessage(error)?.[1]
