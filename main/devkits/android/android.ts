/** Android devices: which ones are attached, and the installs on them. */
import path from 'node:path'

import { channels } from '../../../shared/devkits/android/channels.ts'
import { AndroidInstallCommandHelper, AndroidSDKDirCodec } from '../../../shared/devkits/android/records.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature } from '../../frame/hub.ts'
import { startInstaller } from '../installer/installer.ts'
import { untilStop } from '../tools/until-stop.ts'
import { bindWithoutTools } from '../tools/without-tools.ts'
import { makeAdb } from './adb.ts'
import { checkSDK } from './android-sdk.ts'
import { androidInstallSteps, findApkObbFilePathsInAppDir } from './install-steps.ts'

export const androidFeature: Feature = {
  name: 'Android devkits',
  channels: Object.values(channels),
  async start(hub) {
    const { bridge, machine } = hub
    const file = path.join(hub.use(dataDirPaths).getAppDataDir(), 'androidDir.json')
    const saved = await loadImpl(file, AndroidSDKDirCodec, { patience: machine.clock })
    const chosenDir = saved.value?.path ?? machine.buildVars?.['ANDROID_SDK_DIR'] ?? ''
    const checked = await checkSDK(chosenDir)
    const adb = isLeft(checked) ? null : makeAdb(checked.right, untilStop(hub))

    bridge.bindEndpoints(channels.adb, {
      checkSDK: () => checked,
      getCurrentPathAndroidSDK: () => (chosenDir === '' ? left(null) : right(chosenDir)),
      async addAndroidSDKDir({ path: newDir }) {
        const { error } = await syncImpl(file, { path: newDir })
        if (error) throw new Error(`The SDK's folder could not be saved: ${error.load.sign}`)
        return null
      },
      findApkObbFilePathsInAppDir,
      listDevices: adb?.listDevices ?? (() => null),
      informationDevice: adb?.informationDevice ?? (() => null),
    })
    if (isLeft(checked)) return bindWithoutTools(bridge, [channels.installer])
    startInstaller(hub, channels.installer, {
      equal: AndroidInstallCommandHelper.equal,
      steps: androidInstallSteps(checked.right),
    })
  },
}
