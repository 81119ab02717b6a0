import { expect, test } from 'vitest'

import { left } from '../../../shared/core/result.ts'
import { manualClock } from '../../../test/clock.ts'
import { askTool, tellTool } from './run-tool.ts'

test.each([
  ['question', askTool, 60],
  ['command', tellTool, 180],
])('a tool that hangs during a %s is ended in time', async (_, run, seconds) => {
  const clock = manualClock()
  const answer = run(process.execPath, ['-e', 'setInterval(() => {}, 1000)'], { clock })
  await clock.advance(seconds * 1000)
  expect(await answer).toEqual(left({ message: `The tool has not answered within ${seconds} seconds` }))
})
