/** PS5 devkits, through the console vendor's SDK, and the deploys of tracks to them. */
import { isLeft } from '../../../shared/core/result.ts'
import type { InstallProgress } from '../../../shared/devkits/installer.ts'
import { channels } from '../../../shared/devkits/ps5/channels.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import { readVariable } from '../../frame/read-variable.ts'
import { sessionManager, whenSomebodyElseComes } from '../../frame/session/session.ts'
import type { Installer } from '../installer/installer.ts'
import { notificationConsole } from '../notices/notices.ts'
import { startConsole } from '../playstation/start-console.ts'
import { untilStop } from '../tools/until-stop.ts'
import { bindWithoutTools } from '../tools/without-tools.ts'
import { followDeploys, followProgress } from './follow-deploys.ts'
import { makePS5InstallerDevices } from './installer-devices.ts'
import { makeProgressReader } from './progress.ts'
import { makeProsperoCtrl } from './prospero-ctrl.ts'
import { checkProspero, findPS5Package, makeProsperoSDK } from './prospero-sdk.ts'

/**
 * Wires the list of install targets to the page: requests change or read the device list, and its
 * add and update events go out to every page. It returns the list so that followDeploys can work
 * on the same one.
 */
function startDeploys(hub: Hub, installer: Installer<PS5InstallCommand, InstallProgress>) {
  const { bridge } = hub
  const devices = makePS5InstallerDevices()
  // The list outlives a session, so forgetAll is handed over here to keep one member's devices
  // from showing up for the next.
  whenSomebodyElseComes(hub.use(sessionManager), devices.forgetAll)
  bridge.bindEndpoints(channels.deploys, {
    // Spreads into a new array, so each answer is a snapshot and not the live list.
    ps5InstallerDeviceList: () => [...devices.deviceList],
    ps5InstallerProgress: followProgress(installer),
    ps5InstallerAddDevice: devices.addOrUpdateDevice,
    ps5InstallerUpdateDevice: devices.updateDevice,
    // Takes status out of the message; the remaining fields go on as one object that says which
    // device is meant.
    ps5InstallerUpdateDeviceStatus: ({ status, ...place }) => devices.updateDeviceStatus(place, status),
    ps5InstallerRemoveDevice: devices.removeDeviceByTrackId,
  })
  devices.events.subscribe('add', bridge.makePublisher(channels.deploys.onAdd).sendToAll)
  devices.events.subscribe('update', bridge.makePublisher(channels.deploys.onUpdate).sendToAll)
  return devices
}

export const ps5Feature: Feature = {
  name: 'PS5 devkits',
  channels: Object.values(channels),
  async start(hub) {
    const { bridge, machine } = hub
    // needTools is every channel group except sdk. A group added to the table later is therefore
    // covered by the fallback below as well.
    const { sdk: requests, ...needTools } = channels
    // The check runs once per start. The checkProspero endpoint repeats this stored result, so a
    // change to SCE_ROOT_DIR shows only after the hub starts again.
    const checked = await checkProspero(readVariable(machine.env, 'SCE_ROOT_DIR') ?? '')
    // Bound before the early return, so the page can still ask for the result of the check when it
    // failed.
    bridge.bindEndpoints(requests, {
      checkProspero: () => checked,
      findPkgFilePathsinAppDir: findPS5Package,
    })
    // Without a usable SDK the remaining groups go to bindWithoutTools, and no installer or device
    // list is made.
    if (isLeft(checked)) return bindWithoutTools(bridge, Object.values(needTools))

    const options = { clock: machine.clock, until: untilStop(hub) }
    const sdk = makeProsperoSDK(checked.right, options)
    const ctrl = makeProsperoCtrl(sdk.tools.ctrl, options)
    bridge.bindEndpoints(channels.application, ctrl.application)
    bridge.bindEndpoints(channels.connection, ctrl.connection)
    bridge.bindEndpoints(channels.package, ctrl.package)
    bridge.bindEndpoints(channels.power, ctrl.power)
    bridge.bindEndpoints(channels.target, ctrl.target)
    bridge.bindEndpoints(channels.prosperoPubCmd, { imageInfo: sdk.imageInfo })

    const installer = startConsole(hub, channels, {
      sdk,
      takeDevkit: (hostName) => ctrl.connection.connect({ hostName, force: true }),
      // Makes a new progress reader per call, so what one install has printed cannot mix with
      // another's. The pieces come from stderr.
      readOutput({ tell }) {
        const readProgress = makeProgressReader()
        return { onError: (piece) => tell(readProgress(piece)) }
      },
    })
    // startDeploys runs first, as an argument, so its endpoints are bound before deploys are
    // followed.
    followDeploys(installer, startDeploys(hub, installer), hub.use(notificationConsole))
  },
}
