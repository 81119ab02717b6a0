import { mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { right } from '../../shared/core/result.ts'
import { PlaytestScriptChannels } from '../../shared/playtest-scripts/channels.ts'
import { startTestHub } from '../../test/harness/hub.ts'

async function startScriptTest() {
  const hub = await startTestHub({
    env: { SECRET: 'of another program' },
    buildVars: { APP_VERSION: '9.9.9' },
  })
  onTestFinished(hub.stop)
  const { folder } = hub
  const run = (...words: string[]) =>
    hub.page.ask(PlaytestScriptChannels.runLine, { launchId: 'launch', words, folder })
  return { ...hub, folder, run }
}

test('a line reaches its program as it is, without a shell and without the hub’s environment', async () => {
  const { folder, run } = await startScriptTest()
  const words = ['$HOME', 'a  b', '#', '|', '>', 'C:\\Games\\x', '$(id)']
  const script = 'printf "%s\\n" "$PWD" "$@"; echo oops >&2; exit 3'
  expect(await run('sh', '-c', script, 'sh', ...words)).toEqual({
    out: [folder, ...words, 'oops', ''].join('\n'),
    exitCode: 3,
  })
  const { out } = await run('/usr/bin/env')
  const names = out.split('\n').map((line) => line.split('=')[0])
  expect(out).toContain('APP_VERSION=9.9.9')
  expect(names).toContain('NIMBREL_BASE_URL')
  expect(names).not.toContain('SECRET')
  expect(names).not.toContain('PATH')
})

test('a program that cannot be started says why, and not with which arguments', async () => {
  const { run } = await startScriptTest()
  const end = await run('no-such-program', '--token=secret')
  expect(end).toEqual({ out: expect.stringContaining('ENOENT'), exitCode: null })
  expect(end.out).not.toContain('secret')
  expect(await run()).toMatchObject({ exitCode: null })
})

test('a line ends when it is aborted, also one that does not listen', async () => {
  const { folder, page, run } = await startScriptTest()
  const begun = path.join(folder, 'begun')
  const running = run('sh', '-c', `trap "" TERM; echo > ${begun}; while :; do sleep 0.05; done`)
  await expect.poll(() => readFile(begun, 'utf8').catch(() => null)).toBe('\n')
  await page.ask(PlaytestScriptChannels.abortLine, 'another launch')
  await page.ask(PlaytestScriptChannels.abortLine, 'launch')
  expect(await running).toMatchObject({ exitCode: null })
})

test('a launch finds the session that its game has left', async () => {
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
