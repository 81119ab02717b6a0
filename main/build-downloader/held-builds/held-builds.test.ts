/*
 * Checks when a build that could not be removed is reported, and how the search for its programs
 * is started. Both tests pass in fakes, so no process is searched or started.
 */
import { expect, test } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import type { HeldBuild } from '../../../shared/installers/held-builds.ts'
import { makeHeldBuilds } from './held-builds.ts'
import { findProgramsOf } from './programs-of-folder.ts'

/**
 * PowerShell would evaluate $(calc) if the name ever became part of the script.
 */
const build = { controlId: 'a', folder: 'D:\\Games\\$(calc) Comet' }

// Each row lists what the search finds per attempt, then the programs in the expected reports.
test.each([
  ['a known program is reported at once', [['Comet'], ['Comet']], [['Comet']]],
  ['an unknown program is reported only after the second attempt', [[], [], []], [[]]],
  ['each build is reported only once', [[], ['Comet'], ['Other']], [['Comet']]],
])('%s', async (_what, found, told) => {
  const news: HeldBuild[] = []
  const held = makeHeldBuilds({
    // The first row needs only one of its entries, because a reported build is not searched for
    // again.
    findPrograms: async () => found.shift()!,
    tell: (heldBuild) => void news.push(heldBuild),
  })
  for (let attempt = 0; attempt < 3; attempt++) await held.note(build)
  expect(news).toEqual(told.map((programs) => ({ ...build, programs })))
})

test('the search script gets the folder in a variable, never in its text', async () => {
  const calls: string[] = []
  // The upper-case name checks that the variable is found regardless of case.
  const machine = { platform: 'win32' as const, env: { SYSTEMROOT: 'E:\\Windows' } }
  const programs = await findProgramsOf(build.folder, machine, async (program, args, { env } = {}) => {
    // The added backslash keeps a sibling folder such as "Comet 2" from matching.
    expect(Object.values(env!)).toContain(`${build.folder}\\`)
    calls.push(program, ...args)
    // The byte order mark and the carriage returns have to be trimmed from the names.
    return right({ code: 0, signal: null, output: '\uFEFFComet\r\nCrash Handler\r\n', errorOutput: '' })
  })
  expect(programs).toEqual(['Comet', 'Crash Handler'])
  expect(calls[0]).toBe('E:\\Windows\\System32\\WindowsPowerShell\\v1.0\\powershell.exe')
  expect(calls.join()).not.toContain(build.folder)
})
