/** PS4 devkits, through the console vendor's SDK. */
import { isLeft } from '../../../shared/core/result.ts'
import { channels } from '../../../shared/devkits/ps4/channels.ts'
import type { Feature } from '../../frame/hub.ts'
import { readVariable } from '../../frame/read-variable.ts'
import { startConsole } from '../playstation/start-console.ts'
import { untilStop } from '../tools/until-stop.ts'
import { bindWithoutTools } from '../tools/without-tools.ts'
import { makeOrbisCtrl } from './orbis-ctrl.ts'
import { checkOrbis, findPS4Package, makeOrbisSDK } from './orbis-sdk.ts'

export const ps4Feature: Feature = {
  name: 'PS4 devkits',
  channels: Object.values(channels),
  async start(hub) {
    const { sdk: requests, ...needTools } = channels
    const checked = await checkOrbis(readVariable(hub.machine.env, 'SCE_ROOT_DIR') ?? '')
    hub.bridge.bindEndpoints(requests, {
      checkOrbis: () => checked,
      findPkgFilePathsinAppDir: findPS4Package,
    })
    if (isLeft(checked)) return bindWithoutTools(hub.bridge, Object.values(needTools))
    const options = { clock: hub.machine.clock, until: untilStop(hub) }
    const sdk = makeOrbisSDK(checked.right, options)
    const ctrl = makeOrbisCtrl(sdk.tools.ctrl, options)
    hub.bridge.bindEndpoints(channels.orbisCtrl, ctrl)
    hub.bridge.bindEndpoints(channels.orbisPubCmd, { imageInfo: sdk.imageInfo })
    startConsole(hub, channels, {
      sdk,
      async takeDevkit(hostName) {
        await ctrl.forceDisconnect(hostName)
        await ctrl.connect(hostName)
      },
    })
  },
}
