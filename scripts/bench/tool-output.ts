/** Compares the time to parse the output of the maker's tool with the time to only read it. */
import { chmod, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { makeToolBindings } from '../../main/smart-build/tool/tool.ts'
import { runProgram } from '../../main/processes/run.ts'
import { isLeft } from '../../shared/core/result.ts'
import { collectOutput } from '../../main/smart-build/tool/tool.ts'
import type { Figure } from '../bench.ts'

const LINES = 100_000
const ROUNDS = 9

async function placeTalker(libsDir: string, program: string): Promise<void> {
  await mkdir(path.dirname(program), { recursive: true })
  const lines = Array.from({ length: LINES }, (_, at) =>
    JSON.stringify({
      current: at,
      total: LINES,
      current_byte: at * 65_536,
      total_byte: LINES * 65_536,
      rate: 52_428_800,
      time_remaining: 12.5,
      status: 'downloading cache',
    }),
  )
  await writeFile(path.join(libsDir, 'output'), lines.join('\r\n'))
  await writeFile(program, `#!/bin/sh\nexec cat "${path.join(libsDir, 'output')}"\n`)
  await chmod(program, 0o755)
}

/** Returns the median time of each function. They run alternately, so that a busy moment affects all of them. */
async function compare(...works: (() => Promise<unknown>)[]): Promise<number[]> {
  const timesMs = works.map((): number[] => [])
  for (let round = 0; round < ROUNDS; round++) {
    for (const [at, work] of works.entries()) {
      const startedMs = performance.now()
      await work()
      timesMs[at]!.push(performance.now() - startedMs)
    }
  }
  return timesMs.map((times) => times.toSorted((a, b) => a - b)[Math.floor(ROUNDS / 2)]!)
}

async function readToolOutput(): Promise<Figure[]> {
  const libsDir = await mkdtemp(path.join(tmpdir(), 'tool-output-'))
  const program = path.join(libsDir, 'nimbrel-cli/NimbrelCLI.exe')
  await placeTalker(libsDir, program)
  const libs = { getLibsDirPath: () => libsDir, platform: 'linux', arch: 'x64' } as const
  const binding = makeToolBindings(libs).nimbrelCLISmartBuildBinding

  const onlyRead = async () => {
    const run = await runProgram(program, [], { onOutput: () => {} })
    if (isLeft(run)) throw new Error(run.left.message)
    await run.right.ended
  }
  const understand = async () => {
    const build = { baseURL: 'U', token: 'T', namespace: 'N', buildId: 'B', gameId: 'G', cacheDir: 'C' }
    const job = binding.downloadBuild({ ...build, onStdout: collectOutput().add })
    let latest = 0
    job.events.subscribe('message', (message) => {
      if (!isLeft(message)) latest = message.right.current
    })
    await job.endPromise
    if (latest !== LINES - 1) throw new Error('The last record was missed')
  }
  const [readMs = 0, understoodMs = 0] = await compare(onlyRead, understand)
  await rm(libsDir, { recursive: true })
  const what = `${LINES.toLocaleString('en')} lines of the maker's tool`
  return [
    { what: `${what} read`, value: readMs, unit: 'ms' },
    {
      what: `${what} parsed, compared with only reading them`,
      value: understoodMs / readMs,
      unit: 'times',
      atMost: 1.5,
    },
  ]
}

export default [readToolOutput]
