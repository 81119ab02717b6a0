import { expect, test, vi } from 'vitest'

import { readEnvelope } from '../../../shared/bridge/wire.ts'
import { installPageShell } from '../testing/page-shell.ts'
import {
  blankCardLogger,
  buildAutoUpdateLogger,
  errorDecoder,
  fileLogger,
  networkErrorLogger,
} from './page-logger.ts'

function entriesOf(log: () => void) {
  const { sent } = installPageShell()
  log()
  return sent.map(({ value }) => readEnvelope(value)?.payload)
}

test.each([
  [
    'by default',
    () => fileLogger({ scope: 'ActionApi / doExecute', message: { id: 1 } }),
    'debug',
    '[RENDERER] ActionApi / doExecute',
    '{\n  "id": 1\n}',
  ],
  ['of a failed request', () => networkErrorLogger('offline'), 'error', '[NETWORK_ERROR]', '"offline"'],
  ['without a message', () => blankCardLogger(undefined), 'debug', '[BLANK_CARD]', 'undefined'],
  [
    'of a track',
    () => buildAutoUpdateLogger({ trackId: 'T1', message: 1 }),
    'debug',
    '[AUTO_UPDATE_BUILD]_T1',
    '1',
  ],
  [
    'without a track',
    () => buildAutoUpdateLogger({ trackId: '', message: 1 }),
    'debug',
    '[AUTO_UPDATE_BUILD]',
    '1',
  ],
])('the log entry: %s', (_, log, level, scope, text) => {
  expect(entriesOf(log)).toEqual([{ level, scope, text }])
})

test('an error is logged with its message', () => {
  const [entry] = entriesOf(() => fileLogger({ scope: 'x', message: { error: new Error('disk full') } }))
  expect(entry).toMatchObject({ text: expect.stringContaining('"message": "disk full"') })
})

test('a circular message is reported, and logged as well as possible', () => {
  const message: { self?: unknown } = {}
  message.self = message
  expect(entriesOf(() => fileLogger({ scope: 'x', type: 'info', message }))).toEqual([
    {
      level: 'error',
      scope: '[RENDERER] x',
      text: expect.stringMatching(/^stringifyMessage error .*circular/),
    },
    { level: 'info', scope: '[RENDERER] x', text: '[object Object]' },
  ])
})

test.each([
  ['{"errorMessage":"Game is gone"}', 'Game is gone'],
  ['{"code":1}', 'An error occurred'],
  ['Bad gateway', 'Bad gateway'],
  ['', 'An error occurred'],
])('the error reply %j is shown as %j', (body, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(errorDecoder(body)).toBe(text)
  vi.restoreAllMocks()
})
