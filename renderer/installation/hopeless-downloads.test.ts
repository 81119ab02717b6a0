import { expect, onTestFinished, test, vi } from 'vitest'

import { rightOrNull } from '../../shared/core/result.ts'
import { controlBindingProxy } from '../foundation/proxies/proxies.ts'
import { lookAt } from '../installation-orchestration/automation/followed-tracks.ts'
import { askBuildState } from '../installation-orchestration/engine/installers.ts'
import type { BuildBinding } from '../installation-orchestration/installed/mirrors.ts'
import { startEngineTest } from '../installation-orchestration/testing/engine-test.ts'
import { installationErrorMap } from './error-map.ts'
import { pauseHopelessDownloads } from './hopeless-downloads.ts'
import { isNotEnoughSpace, isRefusal } from './install-errors.ts'

test('a download pauses with a reason when its drive is full, and can be resumed when there is space', async () => {
  const { studio, machine, startPage, orderOf, has, layer, gamesFolder } = await startEngineTest()
  const build = studio.world.game('Comet').build({ platform: 'linux', files: 2 })
  const engine = await startPage()
  const stops = [installationErrorMap.follow(), pauseHopelessDownloads(layer())]
  onTestFinished(() => stops.forEach((stop) => stop()))

  const endSlowness = studio.faults.every('GET /storage/*', { bytesPerSecond: 1 })
  const { controlId } = rightOrNull(await engine.addInstallJob(orderOf(build, null)))!
  machine.hub.refuse({ folder: gamesFolder, changes: 1e6, code: 'ENOSPC' })
  endSlowness()
  await vi.waitFor(async () => expect(await askBuildState(controlId)).toBe('paused'))
  expect(installationErrorMap.getError(controlId)!.some(isNotEnoughSpace)).toBe(true)

  machine.hub.refuse({ folder: '', changes: 0, code: '' })
  const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
  await engine.doResume({ binding })
  await has(build)
})

test.each(['install', 'update'])(
  'an %s whose files are refused pauses with a reason and can be replaced by the next build',
  async (what) => {
    const { studio, startPage, orderOf, has, layer } = await startEngineTest()
    const comet = studio.world.game('Comet')
    const [old, refused, next] = ['Old', 'Refused', 'Next'].map((name) =>
      comet.build({ platform: 'linux', name, files: 2 }),
    )
    const track = comet.channel('Main').track('Linux', old!).row
    const engine = await startPage()
    const stops = [installationErrorMap.follow(), pauseHopelessDownloads(layer())]
    onTestFinished(() => stops.forEach((stop) => stop()))
    if (what === 'update') {
      await engine.addInstallJob(orderOf(old!, track))
      await has(old!)
    }

    const endRefusals = studio.faults.every('POST */blocks/urls', { status: 403 })
    const { controlId } = rightOrNull(await engine.addUpdateJob(orderOf(refused!, track)))!
    await vi.waitFor(async () => expect(await askBuildState(controlId)).toBe('paused'))
    expect(installationErrorMap.getError(controlId)!.some(isRefusal)).toBe(true)
    const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
    expect(await lookAt(binding)).toEqual({ state: 'paused', canBeUpdated: true })

    endRefusals()
    await engine.addUpdateJob(orderOf(next!, track))
    await has(next!)
  },
)
