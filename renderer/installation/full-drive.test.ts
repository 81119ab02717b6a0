import { expect, onTestFinished, test, vi } from 'vitest'

import { rightOrNull } from '../../shared/core/result.ts'
import { ControlBindingProxy } from '../foundation/proxies/proxies.ts'
import { askBuildState } from '../installation-orchestration/engine/installers.ts'
import type { BuildBinding } from '../installation-orchestration/installed/mirrors.ts'
import { startEngineTest } from '../installation-orchestration/testing/engine-test.ts'
import { installationErrorMap } from './error-map.ts'
import { pauseWhenDriveIsFull } from './full-drive.ts'
import { isNotEnoughSpace } from './install-errors.ts'

test('a download whose drive is full stops, says why, and goes on when there is room', async () => {
  const { studio, machine, startPage, orderOf, has, layer, gamesFolder } = await startEngineTest()
  const build = studio.world.game('Comet').build({ platform: 'linux', files: 2 })
  const engine = await startPage()
  const stops = [installationErrorMap.follow(), pauseWhenDriveIsFull(layer())]
  onTestFinished(() => stops.forEach((stop) => stop()))

  const endSlowness = studio.faults.every('GET /storage/*', { bytesPerSecond: 1 })
  const { controlId } = rightOrNull(await engine.addInstallJob(orderOf(build, null)))!
  machine.hub.refuse({ folder: gamesFolder, changes: 1e6, code: 'ENOSPC' })
  endSlowness()
  await vi.waitFor(async () => expect(await askBuildState(controlId)).toBe('paused'))
  expect(installationErrorMap.getError(controlId)!.some(isNotEnoughSpace)).toBe(true)

  machine.hub.refuse({ folder: '', changes: 0, code: '' })
  const binding = (await ControlBindingProxy.getByControlId(controlId)) as BuildBinding
  await engine.doResume({ binding })
  await has(build)
})
