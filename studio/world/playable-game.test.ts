/*
 * Writes generated games to temporary folders and checks them with real processes. The first test
 * runs the game for the current platform, once to its end and once until it is stopped. The second
 * has Python read the macOS archive.
 */
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { runProgram, runToEnd } from '../../main/processes/run.ts'
import { isLeft } from '../../shared/core/result.ts'
import { isWindows, testPlatform } from '../../test/test-platform.ts'
import { readAll } from '../content/content.ts'
import type { Content } from '../content/content.ts'
import { playableGame } from './playable-game.ts'

test('the game really runs, reports its arguments, and keeps running on request', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'game-'))
  const { files, entryPoint } = playableGame('Comet', testPlatform)
  const program = join(folder, entryPoint)
  // The entry point is either plain text or generated content, and only the latter has to be read
  // into bytes first.
  const content = files[entryPoint] as string | Content
  // The mode makes the file executable, without which Unix systems would refuse to start it.
  await writeFile(program, typeof content === 'string' ? content : readAll(content), { mode: 0o755 })

  const report = join(folder, 'report.txt')
  // The argument with a space shows that arguments arrive whole, and 7 cannot be mistaken for an
  // ordinary success.
  const ended = await runToEnd(program, ['-map', 'two words', '--exit-code=7', `--report=${report}`], {
    env: { PATH: process.env['PATH'], LEVEL: 'harbor' },
  })
  if (isLeft(ended)) throw new Error(ended.left.message)
  expect(ended.right.code).toBe(7)
  expect(ended.right.output).toContain('argument: two words\n')
  expect(await readFile(report, 'utf8')).toContain('environment: LEVEL=harbor\n')

  const started = await runProgram(program, ['--stay'])
  if (isLeft(started)) throw new Error(started.left.message)
  // The result of `kill` is not awaited, because the next line waits for the actual end of the
  // process.
  void started.right.kill()
  expect((await started.right.ended).signal).toBe('SIGTERM')
  await rm(folder, { recursive: true })
})

test.runIf(!isWindows && existsSync('/usr/bin/python3'))(
  'the macOS game is a zip that contains an executable program',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'game-'))
    const { files, entryPoint } = playableGame('Comet', 'darwin')
    await writeFile(join(folder, entryPoint), readAll(files[entryPoint] as Content))
    // `testzip` returns None if every entry passes its checksum. The upper 16 bits of
    // `external_attr` hold the Unix mode, where 0o100755 is a regular file that everyone may
    // execute.
    const script = `import sys, zipfile
archive = zipfile.ZipFile(sys.argv[1])
assert archive.testzip() is None
print([(entry.filename, oct(entry.external_attr >> 16)) for entry in archive.infolist()])`
    const listed = await runToEnd('/usr/bin/python3', ['-c', script, join(folder, entryPoint)])
    // The output is already in memory, so the folder can go before the checks.
    await rm(folder, { recursive: true })
    if (isLeft(listed)) throw new Error(listed.left.message)
    expect(listed.right.output).toContain("('Comet.app/Contents/MacOS/Comet', '0o100755')")
  },
)
