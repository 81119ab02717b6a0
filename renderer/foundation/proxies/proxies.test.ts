import { expect, test, vi } from 'vitest'

import { BuildAttachedFileChannels } from '../../../shared/installers/attached-file.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { BuildAttachmentProxy, downloadManagerProxy, SmartBuildRule } from './proxies.ts'

const emptyFile = { kind: 'error', load: { sign: 'DMLoadError', data: 'emptyFile' } }

test.each([
  ['nothing', null, null, 0],
  ['an error that is known', emptyFile, emptyFile, 0],
  ['anything else', { kind: 'error', load: { sign: 'Other', data: null } }, null, 1],
])('the progress error is read from %s', async (_, answer, error, complaints) => {
  installPageShell({ invoke: () => Promise.resolve(answer) })
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await downloadManagerProxy.bridge.getProgressError('c')).toEqual(error)
  expect(log.mock.calls).toEqual(
    complaints ? [['downloadManagerProxy.bridge.getProgressError.decodeError', answer]] : [],
  )
  log.mockRestore()
})

test('a preparation reaches the status listeners as a status of nothing known, never the other way round', () => {
  const { deliver } = installPageShell()
  const [status, preparation] = [vi.fn(), vi.fn()]
  downloadManagerProxy.installationStatusPubSub.subscribe('c', status)
  downloadManagerProxy.installationPreparationPubSub.subscribe('c', preparation)
  const messages = [
    { done: 3, all: 10 },
    { speed: 5, status: 'downloading' },
  ]
  for (const payload of messages) {
    deliver('/module/downloadManager/message/publishInstallation', { id: 'c', payload })
  }
  expect([status.mock.calls, preparation.mock.calls]).toEqual([messages.map((m) => [m]), [[messages[0]]]])
})

test('a saved attachment is told without an envelope', () => {
  const { deliver } = installPageShell()
  const [onSaved, onError] = [vi.fn(), vi.fn()]
  const attachment = BuildAttachmentProxy.make()
  const leave = attachment.onSaved(onSaved)
  attachment.onError(onError)
  deliver(BuildAttachedFileChannels.saveSuccessfully.channel, null)
  leave()
  deliver(BuildAttachedFileChannels.saveSuccessfully.channel, null)
  deliver(BuildAttachedFileChannels.error.channel, { message: 'Disk full' })
  expect([onSaved.mock.calls.length, onError.mock.calls]).toEqual([1, [[{ message: 'Disk full' }]]])
})

test.each([
  ['an idle, staged build', {}, {}, true],
  ['a build that is being staged anew', { staging: true }, {}, false],
  ['a running build', { isRunning: true }, {}, false],
  ['a queued build', { onqueue: true }, {}, true],
  ['a build of unknown state', null, {}, false],
  ['a damaged build', {}, { broken: true }, false],
  ['a build that is only downloaded', {}, { staged: false }, false],
])('%s can be played: %4$s', (_, state, control, expected) => {
  const idle = { downloading: false, staging: false, verify: false, repair: false, isRunning: false }
  const build = {
    control: { staged: true, broken: false, ...control },
    state: state && { ...idle, ...state },
  } as Parameters<typeof SmartBuildRule.canExecute>[0]
  expect(SmartBuildRule.canExecute(build)).toBe(expected)
})
