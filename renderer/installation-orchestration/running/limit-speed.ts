import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { NimbrelControlBindingCriteriaCodec } from '../../../shared/installers/control-binding.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import type { DownloadStateTree } from '../../../shared/installers/download-state.ts'
import { controlBindingProxy, downloadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { goOn } from '../engine/installers.ts'
import { logFailure } from '../engine/reports.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

async function listRunning(): Promise<BuildBinding[]> {
  const bindings = (await controlBindingProxy.getAll()).filter((binding): binding is BuildBinding =>
    NimbrelControlBindingCriteriaCodec.is(binding.criteria),
  )
  const trees = await Promise.all(
    bindings.map(({ controlId }) => downloadManagerProxy.makeDownloadStateTree(controlId)),
  )
  return bindings.filter((_, index) => trees[index]?.own.installing)
}

/** Resolves when the installer has stopped, which takes a moment. */
function waitForStop(controlId: string): Promise<DownloadStateTree> {
  return new Promise((resolve, reject) => {
    const check = () =>
      void downloadManagerProxy.makeDownloadStateTree(controlId).then((tree) => {
        if (tree.own.installing) return
        stop()
        resolve(tree)
      }, reject)
    const stop = downloadManagerProxy.activity(controlId, check)
    check()
  })
}

async function goOnAfterStop(binding: BuildBinding): Promise<void> {
  const { controlId } = binding
  try {
    // The download may have finished in the meantime.
    if (!ControlRule.canResumeInstallation(await waitForStop(controlId))) return
    const resumed = await goOn(binding)
    if (isLeft(resumed)) logFailure('limitSpeed', { controlId, failure: resumed.left })
  } catch (error) {
    logFailure('limitSpeed', { controlId, error })
  }
}

const oneByOne = inTurn()

/**
 * Takes units of 1000 bytes per second; 0 means no limit. The downloader stops all installs to change the limit, so we
 * resume those that were running.
 */
export const limitDownloadSpeed = (limit: number): Promise<void> =>
  oneByOne(async () => {
    const running = await listRunning()
    await downloadManagerProxy.setSpeedLimit(limit)
    await Promise.all(running.map(goOnAfterStop))
  })
