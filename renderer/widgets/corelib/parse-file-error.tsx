/*
 * Turns the signature of a failed test-result read into translated text. `messages` maps each
 * known signature to a function that builds a title and a subtitle, and `getParseFileErrorMessage`
 * looks it up and calls it. The tooltip variant draws a warning icon instead and puts a single
 * text into its popup, usually the subtitle from the same table. A signature without an entry
 * gives undefined rather than an exception.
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
} from '../../../shared/api/test-results/errors.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { PopupTooltip } from '../../foundation/overlay/overlay.ts'
import { WarningIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'

type Message = [title: ReactNode, subtitle: ReactNode]

const lineBreak = { 1: <br /> }

/**
 * The entries are functions, so `t` runs at each lookup and not once when the module loads.
 * `Partial` keeps undefined in the type of a lookup, which makes callers handle signatures that
 * have no entry.
 */
const messages: Partial<Record<string, () => Message>> = {
  [TestResultEmptyError.signature]: () => [
    t('commonError.emptyFile'),
    <RichText i18nKey="commonError.emptyFileInfo" components={lineBreak} />,
  ],
  // This entry and the next one share their title. Only the subtitle tells an empty header from an
  // unreadable one.
  [EmptyHeaderTestResultError.signature]: () => [
    t('commonError.invalidHeader'),
    <RichText i18nKey="commonError.emptyHeaderInfo" components={lineBreak} />,
  ],
  [ParseHeaderTestResultError.signature]: () => [
    t('commonError.invalidHeader'),
    <RichText i18nKey="commonError.invalidHeaderInfo" components={lineBreak} />,
  ],
  [ParseBodyTestResultError.signature]: () => [
    t('commonError.invalidJsonBody'),
    <RichText i18nKey="commonError.invalidJsonBodyInfo" components={lineBreak} />,
  ],
  [EmptyBodyTestResultError.signature]: () => [
    t('commonError.invalidBody'),
    <RichText i18nKey="commonError.invalidBodyInfo" components={lineBreak} />,
  ],
  [EmptyFooterTestResultError.signature]: () => [
    t('commonError.emptyFooter'),
    t('commonError.emptyFooterInfo'),
  ],
  [UnsupportedEncodingError.signature]: () => [
    t('commonError.encodingNotSupported'),
    <RichText i18nKey="commonError.encodingNotSupportedInfo" components={lineBreak} />,
  ],
  [InvalidAutomatedTestFooterError.signature]: () => [
    t('automatedTestPage.invalidFooter'),
    t('automatedTestPage.invalidFooterInfo'),
  ],
}

/** Title and subtitle of a test-result file that could not be read; undefined for every other failure. */
export const getParseFileErrorMessage = (error: ErrorRecord): Message | undefined =>
  messages[error.load.sign]?.()

/** A warning flag that explains itself; nothing without an error. */
export const getParseErrorMessageTooltip = (error: ErrorRecord | null | undefined): ReactNode =>
  error && <ParseErrorFlag error={error} />

/**
 * A component of its own, because `getParseErrorMessageTooltip` is a plain function that may
 * return early, and `useId` has to run inside a component.
 */
function ParseErrorFlag({ error }: { error: ErrorRecord }) {
  // Ties the icon to its tooltip. Each flag gets a different id, so several flags on one page do
  // not share a popup.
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
 * Undefined for a signature without an entry in `messages`: the icon is still drawn then, but its
 * tooltip gets no content.
 */
const getFlagText = (error: ErrorRecord): ReactNode =>
  error.load.sign === ParseHeaderTestResultError.signature
    ? t('commonError.invalidJsonBody')
    : getParseFileErrorMessage(error)?.[1]
