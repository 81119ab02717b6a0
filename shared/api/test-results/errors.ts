/** Errors in a file of automated test results. Such a file consists of a header, a body and a footer. */
import { text, union } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { makeSerializableErrorCodec } from '../../core/errors.ts'

export const TestResultEmptyError = makeSerializableErrorCodec('TestResultEmptyError', text)
export const ParseHeaderTestResultError = makeSerializableErrorCodec('ParseHeaderTestResultError', text)
export const EmptyHeaderTestResultError = makeSerializableErrorCodec('EmptyHeaderTestResultError', text)
export const ParseBodyTestResultError = makeSerializableErrorCodec('ParseBodyTestResultError', text)
export const EmptyBodyTestResultError = makeSerializableErrorCodec('EmptyBodyTestResultError', text)
export const ParseFooterTestResultError = makeSerializableErrorCodec('ParseFooterTestResultError', text)
export const EmptyFooterTestResultError = makeSerializableErrorCodec('EmptyFooterTestResultError', text)
/** Such a file can still be shown, but its totals of passed and failed tests are missing from the summary. */
export const InvalidAutomatedTestFooterError = makeSerializableErrorCodec(
  'InvalidAutomatedTestFooterError',
  text,
)
export const UnsupportedEncodingError = makeSerializableErrorCodec('UnsupportedEncodingError', text)

export const TestResultErrorCodec = union(
  TestResultEmptyError.codec,
  ParseHeaderTestResultError.codec,
  EmptyHeaderTestResultError.codec,
  ParseBodyTestResultError.codec,
  EmptyBodyTestResultError.codec,
  ParseFooterTestResultError.codec,
  EmptyFooterTestResultError.codec,
  InvalidAutomatedTestFooterError.codec,
  UnsupportedEncodingError.codec,
)

export const TestBuiltInMessageEnum = Enum('parsingFailed', 'typeNotFound', 'testFileEmpty')
