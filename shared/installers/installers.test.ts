/*
 * Checks the rules, codecs and helpers of the installers on plain values, without a disk or a
 * network. The first tests build download states from a few small helpers and compare the actions
 * that the rules derive from them. The next ones share the hand-made record `mixed`, which passes
 * through the summary, the codec and the conversion of old records, so no test may change it. The
 * last one follows system errors through their reduction to known codes up to the check that
 * decides what the page accepts.
 */
import { expect, test } from 'vitest'

import type { ErrorRecord } from '../core/errors.ts'
import { isLeft, isRight } from '../core/result.ts'
import { ControlRule, deducePossibleActions } from './download-rules.ts'
import type { DownloadState, DownloadStateTree } from './download-state.ts'
import { FileAccessErrorHelper } from './file-access-error.ts'
import {
  InstallErrorsCodec,
  InstallNetworkNotOkError,
  PatchErrorFileWrite,
  PatchStopInterrupt,
  tryRightCatchUnknown,
} from './install-errors.ts'
import { ProgressHelper } from './progress-helpers.ts'
import { ProgressSummaryHelper } from './progress-summary.ts'
import { isLazyProgress, ProgressCodec } from './progress.ts'
import type { ProgressRecord, ProgressStatus } from './progress.ts'

/**
 * The record has no files, so only the status differs between the summaries.
 */
const summaryOf = (status: ProgressStatus) =>
  ProgressSummaryHelper.fromProgress({ status, buildId: 'b', appVersion: '1', obsoleteFiles: {}, files: {} })

/**
 * Every flag is false here, so a case only has to name what differs from an idle machine.
 */
const nothingInstalled: DownloadState = {
  controlId: 'a',
  control: null,
  progressShortSummary: null,
  installing: false,
  preparing: false,
  uninstalling: false,
  verifying: false,
  isRunning: false,
  isRunningMultiInstance: false,
}
/**
 * The control exists while its summary stays null. That difference alone turns the expected action
 * from "install" into "removeControl".
 */
const withoutRecord = { ...nothingInstalled, control: { controlId: 'a', appDirectory: '/games/a' } }
/**
 * `changes` is spread last and therefore wins over the defaults, including the summary.
 */
const build = (status: ProgressStatus, changes: Partial<DownloadState> = {}): DownloadState => ({
  ...withoutRecord,
  progressShortSummary: summaryOf(status),
  ...changes,
})

/**
 * Each row holds a name, the parts of the tree that matter and the expected actions in their exact
 * order. The status "installing" and the flag `installing` are separate: with the flag false the
 * install counts as paused and can be resumed or uninstalled, with the flag true it can only be
 * paused.
 */
const cases: [string, Partial<DownloadStateTree> & { own: DownloadState }, string[]][] = [
  ['nothing is installed', { own: nothingInstalled }, ['install']],
  ['the progress record is unreadable', { own: withoutRecord }, ['removeControl']],
  ['the install is paused', { own: build('installing') }, ['resumeInstall', 'uninstall']],
  ['the install is running', { own: build('installing', { installing: true }) }, ['pauseInstall']],
  ['the install is being prepared', { own: { ...nothingInstalled, preparing: true } }, []],
  ['the build is installed', { own: build('installed') }, ['play', 'update', 'verify', 'uninstall']],
  ['the game is running', { own: build('installed', { isRunning: true }) }, ['play']],
  ['the build is broken', { own: build('broken') }, ['repair', 'verify', 'uninstall']],
  ['the build is broken and running', { own: build('broken', { isRunning: true }) }, ['repair']],
  ['the build is broken and being verified', { own: build('broken', { verifying: true }) }, ['repair']],
  ['the parent is broken', { own: nothingInstalled, parent: build('broken') }, []],
  ['the parent is installed', { own: nothingInstalled, parent: build('installed') }, ['install']],
  [
    'a child is being verified',
    { own: build('installed'), children: [build('installed', { verifying: true })] },
    ['verify'],
  ],
  [
    'a child is broken',
    { own: build('installed'), children: [build('broken')] },
    ['update', 'verify', 'uninstall'],
  ],
  [
    'the parent is being verified',
    { own: build('installed'), parent: build('installed', { verifying: true }) },
    ['play', 'verify', 'uninstall'],
  ],
  [
    'the parent is being updated',
    { own: build('installed'), parent: build('installing', { installing: true }) },
    ['play', 'uninstall'],
  ],
  ['a repair is paused', { own: build('repairing') }, ['repair', 'resumeInstall', 'verify', 'uninstall']],
  ['a repair is running', { own: build('repairing', { installing: true }) }, ['pauseInstall']],
  [
    'a build without a progress record is being removed',
    { own: { ...withoutRecord, uninstalling: true } },
    [],
  ],
]

// The tree is spread after the defaults, so a row without a parent or children is tested as a
// build that stands alone.
test.each(cases)('the possible actions when %s', (_case, tree, actions) => {
  expect(deducePossibleActions({ parent: null, children: [], ...tree })).toEqual(actions)
})

// Cancelling has its own rule, because the action list for the same running install contains only
// "pauseInstall". The results null and false of `canUninstall` differ: null stands for a control
// without a progress record, false for a build that exists but is busy, here with being verified.
test('a running install can be cancelled, and canUninstall returns null when there is nothing to uninstall', () => {
  const treeOf = (own: DownloadState) => ({ own, parent: null, children: [] })
  const running = treeOf(build('installing', { installing: true }))
  expect(ControlRule.canCancelInstallation(running)).toBe(true)
  const children = [build('installed', { verifying: true })]
  expect(ControlRule.canCancelInstallation({ ...running, children })).toBe(false)
  expect(ControlRule.canUninstall(treeOf(withoutRecord))).toBeNull()
  expect(ControlRule.canUninstall(treeOf(build('installed', { verifying: true })))).toBe(false)
})

/**
 * One file whose four blocks each cover another case: "0" is complete, "1" has 30 of 50 bytes, "2"
 * has no remote source, and "3" has no size.
 */
const mixed: ProgressRecord = {
  v: '1-lazy',
  status: 'installing',
  buildId: 'b',
  appVersion: '1',
  obsoleteFiles: {},
  files: {
    'data.pak': {
      committed: false,
      isDelta: true,
      blocks: {
        '0': {
          written: true,
          size: 100,
          sourceIsRemote: true,
          tempFileName: 'data.pak',
          reconstructed: true,
        },
        '1': {
          written: false,
          writtenBytes: 30,
          size: 50,
          sourceIsRemote: true,
          tempFileName: 'data.pak',
          reconstructed: true,
        },
        '2': { written: true, size: 7, tempFileName: 'data.pak--2', reconstructed: false },
        '3': { written: true, sourceIsRemote: true, tempFileName: 'data.pak', reconstructed: false },
      },
    },
  },
}

// The remote blocks add up to 100 + 50 + 1 = 151 bytes, of which 100 + 30 + 1 = 131 are written.
// The local block adds 7 to both numbers, which gives 158 and 138. Blocks "0" and "1" are
// reconstructed, hence 2 of 4, although there is only one file.
test('a summary counts remote bytes separately, blocks instead of files, and missing sizes as one byte', () => {
  const summary = {
    status: 'installing',
    buildId: 'b',
    appVersion: '1',
    data: { all: 151, written: 131, reconstruction: { fileReconstructed: 2, total: 4 } },
    dataLocalInclusive: { all: 158, written: 138 },
  }
  expect(ProgressSummaryHelper.fromProgress(mixed)).toEqual(summary)
  const blocks = Object.values(mixed.files).flatMap((file) => Object.values(file.blocks))
  // The lists are looked up by the record object itself. Prepared lists must not change the
  // result, and a map without an entry for the record must lead to the same numbers instead of
  // zeros.
  const blockLists = new Map([[mixed, blocks]])
  expect(ProgressSummaryHelper.fromProgress(mixed, { blockLists })).toEqual(summary)
  expect(ProgressSummaryHelper.fromProgress(mixed, { blockLists: new Map() })).toEqual(summary)
})

test('a progress record with a version must be a valid lazy one, a record without a version is eager', () => {
  const { v: _version, ...eager } = mixed as ProgressRecord & { v: string }
  // A deep copy is needed, because the blocks are nested and the next test still reads `mixed`.
  const spoiled = structuredClone(mixed) as { files: Record<string, { blocks: Record<string, object> }> }
  // The block loses its temporary file name and its `reconstructed` flag, while the record keeps
  // its version and so can't pass as an eager one.
  spoiled.files['data.pak']!.blocks['0'] = { written: true }
  expect([ProgressCodec.is(mixed), isLazyProgress(mixed)]).toEqual([true, true])
  expect([ProgressCodec.is(eager), isLazyProgress(eager as ProgressRecord)]).toEqual([true, false])
  expect(ProgressCodec.is(spoiled)).toBe(false)
})

test('an old progress record is reset, and its temporary file names differ from all files of the build', () => {
  // The added file occupies the name that block "1" would get first, so the conversion has to move
  // on to "data.pak--1-1".
  const fresh = ProgressHelper.convertEagerReconstrProgressToEmptyLazyReconstrProgress({
    ...mixed,
    files: { ...mixed.files, 'data.pak--1': { committed: true, isDelta: false, blocks: {} } },
  } as ProgressRecord)
  // Narrows the result for the compiler and makes the test fail with a clear message.
  if (isLeft(fresh)) throw new Error('No name was found')
  const blocks = Object.values(fresh.right.files['data.pak']!.blocks)
  expect(blocks.map(({ tempFileName }) => tempFileName)).toEqual([
    'data.pak--0',
    'data.pak--1-1',
    'data.pak--2',
    'data.pak--3',
  ])
  // `mixed` contains written, partly written and reconstructed blocks, so a value that was carried
  // over would show up here. A `writtenBytes` of 0 counts as false.
  expect(
    blocks.some(({ written, writtenBytes, reconstructed }) => written || writtenBytes || reconstructed),
  ).toBe(false)
})

test('only install errors with known system codes are sent to the page', async () => {
  // "EDQUOT" becomes "ENOSPC", and the unknown "EWEIRD" leaves a record without a code, which the
  // codec must still accept.
  const failures = ['ENOSPC', 'EDQUOT', 'EWEIRD'].map((code) =>
    FileAccessErrorHelper.fromUnknownError(Object.assign(new Error(), { code })),
  )
  expect(failures.map(FileAccessErrorHelper.getPosixErrno)).toEqual(['ENOSPC', 'ENOSPC', undefined])
  expect(failures.every((error) => InstallErrorsCodec.is(PatchErrorFileWrite.make(error)))).toBe(true)
  // The error goes through JSON first, so its data must survive as plain values.
  expect(InstallErrorsCodec.is(JSON.parse(JSON.stringify(PatchStopInterrupt.make(null))))).toBe(true)
  expect(InstallErrorsCodec.is(InstallNetworkNotOkError.make({ code: 500 }))).toBe(false)

  // The rejection is only caught because the helper awaits the step inside its `try`.
  const thrown = await tryRightCatchUnknown(() => Promise.reject(new Error('lost')))
  expect(isRight(thrown) ? null : (thrown.left as ErrorRecord).load.sign).toBe('PatchErrorUnknown')
})
