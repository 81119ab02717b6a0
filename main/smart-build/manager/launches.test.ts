import { expect, test } from 'vitest'

import { findMacProgram } from './launches.ts'

test('on macOS the folder of a build is opened if its archive contains no application', async () => {
  const noTool = () => Promise.reject(new Error('There is no such tool'))
  const build = { appDirectory: '/games/comet', entryPoint: 'Comet.dmg' }
  expect(await findMacProgram(build, noTool)).toEqual({ appDirectory: '/games', entryPoint: 'comet' })
  const app = { appDirectory: '/games/comet', entryPoint: 'Comet.app' }
  expect(await findMacProgram(app, noTool)).toEqual(app)
})
