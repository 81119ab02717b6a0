/**
 * Runs all checks and all tests, or only the named tests: `npm test -- renderer/versions`. The last line counts them.
 */
import { spawnSync } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'

import { buildPage } from '../test/harness/built-page.ts'
import { requireBrowser } from './browser.ts'
import { runChecks } from './check.ts'

const REPORT = '.cache/tests.json'
const shell = process.platform === 'win32'

interface TestReport {
  numPassedTests: number
  numFailedTests: number
  numFailedTestSuites: number
  numPendingTests: number
  success: boolean
}

/**
 * On a busy machine things may happen in an order that never occurs for members, above all in a real browser. So in a
 * whole run, each failed test gets a second try, and the tests that needed it are listed at the end.
 */
const tries = (isWhole: boolean): string[] =>
  isWhole ? ['--retry=1', '--reporter=./scripts/second-tries.ts'] : []

/** If a file breaks before its first test, no test is reported as failed. It is then counted as one. */
function runTests(isWhole: boolean) {
  rmSync(REPORT, { force: true })
  const { status } = spawnSync(
    'vitest',
    [
      'run',
      '--reporter=default',
      '--reporter=json',
      `--outputFile.json=${REPORT}`,
      ...tries(isWhole),
      ...process.argv.slice(2),
    ],
    // Building the page has set NODE_ENV to production in this process, and React cannot be tested in production.
    { stdio: 'inherit', shell, env: { TEST_PATIENCE_MS: '240000', ...process.env, NODE_ENV: 'test' } },
  )
  try {
    const report = JSON.parse(readFileSync(REPORT, 'utf8')) as TestReport
    const isBrokenOtherwise = status !== 0 && report.numFailedTests === 0
    return {
      passed: report.numPassedTests,
      failed: report.numFailedTests + (isBrokenOtherwise ? Math.max(1, report.numFailedTestSuites) : 0),
      skipped: report.numPendingTests,
    }
  } catch {
    return { passed: 0, failed: 1, skipped: 0 }
  }
}

async function checkAndBuild(): Promise<{ passed: number; failed: number }> {
  const { passed, failed } = runChecks()
  // Builds the page once. Otherwise each test would build it for itself.
  const build = await buildPage().catch((error: unknown) => {
    console.error(error)
    return null
  })
  return build ? { passed: passed + 1, failed } : { passed, failed: failed + 1 }
}

if (!requireBrowser()) console.log('No browser is installed: the tests of the real page are skipped.')
// For named tests, the checks are skipped and nothing is retried, so that the result comes soon.
const isWhole = process.argv.length === 2
const before = isWhole ? await checkAndBuild() : { passed: 0, failed: 0 }
const tests = runTests(isWhole)

const passed = before.passed + tests.passed
const failed = before.failed + tests.failed
console.log(`${passed} passed, ${failed} failed${tests.skipped > 0 ? `, ${tests.skipped} skipped` : ''}`)
process.exitCode = failed === 0 ? 0 : 1
