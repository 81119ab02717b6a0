/** Runs all checks that do not need a running hub. */
import { spawnSync } from 'node:child_process'
import { pathToFileURL } from 'node:url'

const CHECKS: [name: string, command: string, ...args: string[]][] = [
  ['format', 'oxfmt', '--check', '.'],
  ['lint', 'oxlint', '--type-aware', '--quiet'],
  ['floors', 'node', 'scripts/floors.ts'],
  ['names', 'node', 'scripts/names.ts'],
  ['types', 'tsc', '-b'],
  ['texts', 'node', 'scripts/texts.ts', '--check'],
  ['class names', 'node', 'scripts/style-types.ts', '--check'],
  ['documentation', 'node', 'scripts/documentation.ts', '--check'],
  ['unused code', 'knip', '--no-progress'],
]

/** Prints the output of each failed check. */
export function runChecks(): { passed: number; failed: number } {
  let failed = 0
  for (const [name, command, ...args] of CHECKS) {
    const startedMs = performance.now()
    const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' })
    const seconds = ((performance.now() - startedMs) / 1000).toFixed(1)
    console.log(`${status === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)`)
    if (status !== 0) failed += 1
  }
  return { passed: CHECKS.length - failed, failed }
}

if (import.meta.url === pathToFileURL(process.argv[1]!).href) process.exit(runChecks().failed === 0 ? 0 : 1)
