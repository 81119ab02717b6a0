/**
 * Replaces the maker's command-line tool, which is available only as a program. It has the same command lines,
 * records, exit codes and stop line. It installs builds from the sample studio and uploads builds to it.
 *
 *   node nimbrel-cli.ts HOME smartbuild download --base-url … --access-token …
 *
 * HOME is the folder with the orders of a test.
 */
import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { parseArgs } from 'node:util'

import {
  download,
  downloadInfo,
  purgeCache,
  stageInstall,
  stageRepair,
  stageUninstall,
  stageVerify,
} from './installing.ts'
import { takeOrder } from '../orders.ts'
import { recordRun } from '../runs.ts'
import { openToolSession } from './session.ts'
import type { ToolSession } from './session.ts'
import { upload } from './uploading.ts'

const [home, ...args] = process.argv.slice(2)
if (!home) throw new Error('Usage: nimbrel-cli HOME COMMAND …')

const text = { type: 'string' } as const
const { values, positionals } = parseArgs({
  args,
  allowPositionals: true,
  options: {
    'base-url': text,
    'access-token': text,
    'bearer-file': text,
    namespace: text,
    'game-id': text,
    'version-id': text,
    'build-id': text,
    'cache-dir': text,
    'stage-dir': text,
    'upload-dir': text,
    'game-archive': text,
    'entry-point': text,
    'encryption-key': text,
    'operation-id': text,
    priority: text,
    'cache-size-limit': text,
    'show-active-diagnostic': { type: 'boolean' },
    // The ids follow as separate arguments.
    'operation-ids': { type: 'boolean' },
  },
})

function need(name: keyof typeof values): string {
  const value = values[name]
  if (typeof value !== 'string') throw new Error(`--${name} is missing`)
  return value
}

const build = () => ({
  baseUrl: need('base-url'),
  token: need('access-token'),
  namespace: need('namespace'),
  gameId: need('game-id'),
  buildId: need('build-id'),
  cacheDir: need('cache-dir'),
})
const stage = () => ({ ...build(), stageDir: need('stage-dir') })

const uploadSmart = (session: ToolSession) =>
  upload(
    {
      baseUrl: need('base-url'),
      token: need('access-token'),
      route: `/build/namespaces/${need('namespace')}/games/${need('game-id')}/builds/${need('build-id')}`,
      folder: need('upload-dir'),
      entryPoint: need('entry-point'),
      describe: ({ files, allFiles, bytes, allBytes }) => ({
        current: files,
        total: allFiles,
        current_byte: bytes,
        total_byte: allBytes,
      }),
    },
    session,
  )

const uploadPlain = async (session: ToolSession) =>
  upload(
    {
      baseUrl: need('base-url'),
      token: await readFile(need('bearer-file'), 'utf8'),
      route: `/buildinfo/public/namespaces/${need('namespace')}/games/${need('game-id')}/versions/${need('build-id')}`,
      folder: need('game-archive'),
      entryPoint: need('entry-point'),
      describe: ({ files, allFiles, bytes, allBytes }) => ({
        uploadedFileCount: files,
        totalFileCount: allFiles,
        uploadedBytes: bytes,
        totalBytes: allBytes,
      }),
    },
    session,
  )

async function packDiagnostics(session: ToolSession, ids: readonly string[]): Promise<void> {
  const file = path.join(home!, `diagnostics-${Date.now()}.txt`)
  await writeFile(file, ids.join('\n'))
  await session.tell({ compressed_diagnostic_path: file })
}

const commands: Record<string, (session: ToolSession, words: readonly string[]) => Promise<void>> = {
  download: (session) => download(build(), session),
  'download-info': (session) => downloadInfo(build(), session),
  'stage install': (session) => stageInstall(stage(), session),
  'stage verify': (session) => stageVerify(stage(), session),
  'stage repair': (session) => stageRepair(stage(), session),
  'stage uninstall': () => stageUninstall(need('stage-dir')),
  'cache purge': () => purgeCache({ cacheDir: need('cache-dir'), limit: Number(need('cache-size-limit')) }),
  upload: uploadSmart,
  'upload-bearer': uploadPlain,
  package: packDiagnostics,
}

const words = positionals.slice(1).join(' ')
const command = Object.keys(commands).find((name) => `${words} `.startsWith(`${name} `))
if (!command) throw new Error(`There is no command '${positionals.join(' ')}'`)

await recordRun(home, args)
const session = await openToolSession(home, await takeOrder(home, command))
await commands[command]!(session, words.slice(command.length).trim().split(' '))
process.exit(0)
