import { expect, onTestFinished, test, vi } from 'vitest'

import type { HeldBuild } from '../../shared/installers/held-builds.ts'
import { isLeft, rightOrNull } from '../../shared/core/result.ts'
import { controlReferenceProxy, heldBuildsProxy } from '../foundation/proxies/proxies.ts'
import { makePath } from '../installation-orchestration/installation-orchestration.ts'
import { startEngineTest } from '../installation-orchestration/testing/engine-test.ts'

test('the member is told if a file of a removed build is in use, and the file is removed once it is free', async () => {
  const { studio, machine, startPage, orderOf, has } = await startEngineTest()
  const build = studio.world.game('Comet').build({ platform: 'linux', files: 2 })
  const engine = await startPage()
  const { controlId, appDirectory } = rightOrNull(await engine.addInstallJob(orderOf(build, null)))!
  await has(build)
  const news: HeldBuild[] = []
  onTestFinished(heldBuildsProxy.held((held) => void news.push(held)))

  const [file] = Object.keys(build.files)
  machine.hub.refuse({ folder: makePath(appDirectory, file!), changes: 1e6, code: 'EBUSY' })
  const [controlReference] = await controlReferenceProxy.getAll()
  expect(isLeft(await engine.addUninstallJob({ controlReference: controlReference! }))).toBe(true)
  await vi.waitFor(() => expect(news).toEqual([{ controlId, folder: appDirectory, programs: [] }]))

  machine.hub.refuse({ folder: '', changes: 0, code: '' })
  await has()
})
