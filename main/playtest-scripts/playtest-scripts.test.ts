import { mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { right } from '../../shared/core/result.ts'
import { PlaytestScriptChannels } from '../../shared/playtest-scripts/channels.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import { isRunning } from '../processes/process-facts.ts'

async function startScriptTest() {
  const hub = await startTestHub({
    env: { SECRET: 'of another program' },
    buildVars: { APP_VERSION: '9.9.9' },
  })
  onTestFinished(hub.stop)
  const { folder } = hub
  const run = (...words: string[]) =>
    hub.page.ask(PlaytestScriptChannels.runLine, { launchId: 'launch', words, folder })
  const runScript = (script: string, ...words: string[]) =>
    run(process.execPath, '-e', script, '--', ...words)
  return { ...hub, folder, run, runScript }
}

test("a line's words reach its program unchanged, without a shell and without the hub’s environment", async () => {
  const { folder, runScript } = await startScriptTest()
  const words = ['$HOME', 'a  b', '#', '|', '>', 'C:\\Games\\x', '$(id)']
  const script = `
    console.log(process.cwd() + '\\n' + process.argv.slice(1).join('\\n'))
    console.error('oops')
    process.exitCode = 3`
  expect(await runScript(script, ...words)).toEqual({
    out: [folder, ...words, 'oops', ''].join('\n'),
    exitCode: 3,
  })
  const { out } = await runScript('console.log(JSON.stringify(process.env))')
  const env = JSON.parse(out) as Record<string, string>
  expect(env).toMatchObject({ APP_VERSION: '9.9.9', NIMBREL_BASE_URL: expect.any(String) })
  expect(env).not.toHaveProperty('SECRET')
})

test('only the end of a very long output is kept, and the exit code is still reported', async () => {
  const { runScript } = await startScriptTest()
  const { out, exitCode } = await runScript(`
    const { writeSync } = require('node:fs')
    for (let at = 0; at < 5000; at++) writeSync(1, at + 'x'.repeat(999) + '\\n')`)
  expect(exitCode).toBe(0)
  expect(out.length).toBeLessThan(1_100_000)
  expect(out).toMatch(/^… the beginning is left out\n\d+x+\n/)
  expect(out).toMatch(/\n4999x+\n$/)
})

test("a program that can't be started returns the reason, without its arguments", async () => {
  const { run } = await startScriptTest()
  const end = await run('no-such-program', '--token=secret')
  expect(end).toEqual({ out: expect.stringContaining('ENOENT'), exitCode: null })
  expect(end.out).not.toContain('secret')
  expect(await run()).toMatchObject({ exitCode: null })
})

/** Ignores SIGTERM, and starts another program that does the same and writes its process id to a file. */
const STARTER = `
  process.on('SIGTERM', () => {})
  const other = "process.on('SIGTERM', () => {}); fs.writeFileSync('pid', String(process.pid)); setInterval(() => {}, 1000)"
  child_process.spawn(process.execPath, ['-e', other], { stdio: 'inherit' })`

test.each(['is aborted', 'loses its page', 'outlives its hub'])(
  'when a line %s, its program and all its children are killed',
  async (how) => {
    const { folder, page, runScript, shell, hub } = await startScriptTest()
    const readNumber = async () => Number(await readFile(path.join(folder, 'pid'), 'utf8').catch(() => 0))
    const line = runScript(STARTER).catch(() => null)
    await expect.poll(readNumber).toBeGreaterThan(0)
    const other = await readNumber()
    if (how === 'is aborted') {
      await page.ask(PlaytestScriptChannels.abortLine, 'another launch')
      expect(isRunning(other)).toBe(true)
      await page.ask(PlaytestScriptChannels.abortLine, 'launch')
      expect(await line).toMatchObject({ exitCode: null })
    } else {
      await (how === 'loses its page' ? shell.reloadPage() : hub.stop())
    }
    await expect.poll(() => isRunning(other)).toBe(false)
  },
)

test('a launch finds the session that its game has recorded', async () => {
  const { hub, page } = await startScriptTest()
  const { makeSessionFolder, findSession } = PlaytestScriptChannels
  expect(await page.ask(findSession, 'alias')).toMatchObject({ left: expect.stringContaining('ENOENT') })
  expect(await page.ask(makeSessionFolder, 'alias')).toEqual(right(null))
  expect(await page.ask(findSession, 'alias')).toEqual(right(''))
  await mkdir(path.join(hub.machine.homeDir, '.nimbrel', 'alias', 'session-7'))
  expect(await page.ask(findSession, 'alias')).toEqual(right('session-7'))

  await writeFile(path.join(hub.machine.homeDir, 'private'), '')
  for (const alias of ['..', '../..', '']) {
    expect(await page.ask(makeSessionFolder, alias)).toMatchObject({ _tag: 'Left' })
    expect(await page.ask(findSession, alias)).toMatchObject({ _tag: 'Left' })
  }
})
