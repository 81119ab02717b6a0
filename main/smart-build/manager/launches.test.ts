import { expect, test } from 'vitest'

import { findMacProgram } from './launches.ts'

test('on macOS an archive without an application leaves the folder to be opened', async () => {
  const noTool = () => Promise.reject(new Error('There is no such tool'))
  const build = { appDirectory: '/games/comet', entryPoint: 'Comet.dmg' }
  expect(await findMacProgram(build, noTool)).toEqual({ appDirectory: '/games', entryPoint: 'comet' })
  const app = { appDirectory: '/games/comet', entryPoint: 'Comet.app' }
  expect(await findMacProgram(app, noTool)).toEqual(app)
})
