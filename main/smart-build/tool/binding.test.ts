import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { makeFakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import { makeToolBindings } from './tool.ts'

let folder = ''
let tool: FakeTool
beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'tool-'))
  tool = await makeFakeTool(folder)
})
afterAll(() => rm(folder, { recursive: true }))

const bindingsOf = (platform: 'win32' | 'linux' | 'darwin', libsDir = folder) =>
  makeToolBindings({ getLibsDirPath: () => libsDir, platform, arch: 'x64' })
const binding = () => bindingsOf('linux').nimbrelCLISmartBuildBinding

const build = { baseURL: 'U', token: 'T', namespace: 'N', buildId: 'B', gameId: 'G', cacheDir: 'C' }
const staged = { ...build, pathStaging: 'S' }
const upload = {
  namespace: 'N',
  gameId: 'G',
  gameVersionId: 'V',
  gameBuildId: 'B',
  gameArchivePath: 'A',
  entryPointPath: 'E',
}
const smartUpload = { ...upload, baseURL: 'U', token: 'T' }
const access = '--base-url U --access-token T --namespace N --build-id B --game-id G'
const uploadFlags =
  '--access-token T --base-url U --namespace N --game-id G --version-id V --build-id B --upload-dir A --entry-point E'

type Run = () => { endPromise: Promise<unknown> } | Promise<Result<unknown, { endPromise: Promise<unknown> }>>

test.each<[string, Run, string]>([
  [
    'download',
    () => binding().downloadBuild({ ...build, priority: null }),
    `smartbuild download ${access} --cache-dir C --show-active-diagnostic`,
  ],
  [
    'download',
    () => binding().downloadBuild({ ...build, priority: '1' }),
    `smartbuild download ${access} --cache-dir C --show-active-diagnostic --priority 1`,
  ],
  [
    'download-info',
    () => binding().preDownloadInfo(build),
    'smartbuild download-info --base-url U --namespace N --access-token T --build-id B --game-id G --cache-dir C',
  ],
  [
    'stage install',
    () => binding().stageInstallBuild({ ...staged, operationId: null, priority: '3' }),
    `smartbuild stage install ${access} --stage-dir S --cache-dir C --priority 3`,
  ],
  [
    'stage install',
    () => binding().stageInstallBuild({ ...staged, operationId: 'O' }),
    `smartbuild stage install ${access} --stage-dir S --cache-dir C --operation-id O`,
  ],
  [
    'stage verify',
    () => binding().stageVerifyBuild(staged),
    `smartbuild stage verify ${access} --stage-dir S --cache-dir C`,
  ],
  [
    'stage repair',
    () => binding().stageRepairBuild(staged),
    `smartbuild stage repair ${access} --stage-dir S --cache-dir C`,
  ],
  [
    'stage uninstall',
    () => binding().stageUninstallBuild({ pathStaging: 'S' }),
    'smartbuild stage uninstall --stage-dir S',
  ],
  [
    'package',
    () => binding().getActiveDiagnostic({ id: ['1', '2'] }),
    'diagnostic package --operation-ids 1 2',
  ],
  ['package', () => binding().getActiveDiagnostic({ id: [] }), 'diagnostic package --operation-ids'],
  [
    'cache purge',
    () => binding().maximumSchedulePurgeManagement({ cacheSizeLimit: '5', cacheDir: 'C' }),
    'smartbuild cache purge --cache-size-limit 5 --cache-dir C',
  ],
  [
    'upload',
    () => binding().uploadBuild({ ...smartUpload, encryptionKey: '' }),
    `smartbuild upload ${uploadFlags} --priority 3`,
  ],
  [
    'upload',
    () => binding().uploadBuild({ ...smartUpload, encryptionKey: 'K', priority: '1' }),
    `smartbuild upload ${uploadFlags} --encryption-key K --priority 1`,
  ],
  [
    'upload-bearer',
    () =>
      bindingsOf('win32').nimbrelCLIBinding.upload({
        ...upload,
        encryptionKey: 'K',
        baseUrl: 'U',
        bearerFilePath: 'F',
        token: 'T',
      }),
    'game-binary upload-bearer --base-url U --namespace N --game-id G --version-id V --build-id B --game-archive A --entry-point E --bearer-file F',
  ],
])('%s is started with the right command line', async (command, run, expected) => {
  await tool.order({ command, end: 0 })
  const started = await run()
  const job = '_tag' in started ? (isRight(started) ? started.right : null) : started
  await job?.endPromise
  expect((await tool.runs()).at(-1)!.join(' ')).toBe(expected)
})

test('a failed verification returns its command line without the token', async () => {
  await tool.order({ command: 'stage verify', end: 9 })
  const end = await binding().stageVerifyBuild({ ...staged, namespace: 'T' }).endPromise
  const params = expect.arrayContaining(['--access-token', '***', '--namespace', 'T'])
  expect(end).toEqual(left({ code: 9, params }))
})

test('a tool that cannot be started gives the reason, but not its arguments', async () => {
  const { nimbrelCLISmartBuildBinding: missing, nimbrelCLIBinding } = bindingsOf('win32', '/nowhere')
  const heard: unknown[] = []
  const job = missing.downloadBuild({ ...build, token: 'secret', onStdout: (piece) => heard.push(piece) })
  job.events.subscribe('message', (message) => heard.push(message))
  expect(await job.endPromise).toEqual(left(-1))
  expect(heard).toMatchObject([expect.stringContaining('ENOENT'), { _tag: 'Left', left: { code: 'ENOENT' } }])
  expect(JSON.stringify(heard)).not.toContain('secret')
  const plain = { ...upload, baseUrl: 'U', bearerFilePath: 'F', token: 'T' }
  expect(await nimbrelCLIBinding.upload(plain)).toMatchObject({
    left: { load: { sign: 'UnableToCallError' } },
  })
  expect(await missing.uploadBuild(smartUpload)).toMatchObject({
    left: { load: { sign: 'UnableToCallError' } },
  })
  const unsupported = await bindingsOf('linux').nimbrelCLIBinding.upload(plain)
  expect(unsupported).toMatchObject({ left: { load: { sign: 'UnsupportedArchError' } } })
})

test('a stopped tool shuts down by itself, and stopping it again has no effect', async () => {
  await tool.order({ command: 'cache purge', end: 'waits', stopCode: 0 })
  const job = binding().maximumSchedulePurgeManagement({ cacheSizeLimit: '5', cacheDir: 'C' })
  job.stop()
  expect(await job.endPromise).toEqual(right(0))
  job.stop()
})

test('records that the tool writes to the wrong stream are ignored', async () => {
  const noise = '{"compressed_diagnostic_path":"wrong"}\n'
  await tool.order({ command: 'package', end: 0, printError: noise, print: 'half a line {' })
  const job = binding().getActiveDiagnostic({ id: [] })
  const heard: unknown[] = []
  job.events.subscribe('message', (message) => heard.push(message))
  await job.endPromise
  expect(heard).toEqual([])
})
