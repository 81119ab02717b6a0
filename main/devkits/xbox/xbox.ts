/** Xbox devkits: the member's list of them, and the operations of the vendor's tools. */
import type { Publication } from '../../../shared/bridge/channels.ts'
import { channels } from '../../../shared/devkits/xbox/channels.ts'
import { XboxInstallCommandHelper } from '../../../shared/devkits/xbox/records.ts'
import type { XboxInstallCommand } from '../../../shared/devkits/xbox/records.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import { sessionManager, whenSomebodyElseComes } from '../../frame/session/session.ts'
import { logPlace } from '../../frame/logs/log-place.ts'
import { readVariable } from '../../frame/read-variable.ts'
import { makeInstallQueue } from '../installer/install-queue.ts'
import type { InstallQueue } from '../installer/install-queue.ts'
import { askBeforeQuitting } from '../installer/installer.ts'
import { untilStop } from '../tools/until-stop.ts'
import { bindWithoutTools } from '../tools/without-tools.ts'
import { bindToStorage } from './device-files.ts'
import { makeXboxDeviceManager } from './device-manager.ts'
import type { XboxDeviceManager } from './device-manager.ts'
import { checkAndGetValidGameDKDir } from './game-dk.ts'
import { makeXboxInstallRunner } from './install-runner.ts'
import { makeXBApp } from './xbapp.ts'
import { makeXBConnect } from './xbconnect.ts'
import { makeXBDiagInfo } from './xbdiaginfo.ts'

const { xboxInstaller, xboxManager } = channels

const publisherOf =
  ({ bridge }: Hub) =>
  <Payload>(publication: Publication<Payload>) =>
    bridge.makePublisher(publication).sendToAll

function bindTools(hub: Hub, gamedkDir: string | null): void {
  const { bridge } = hub
  const { gameDK, xbApp, xbConnect, xbDiagInfo } = channels
  bridge.bindEndpoints(gameDK, { checkGameDK: () => gamedkDir })
  if (gamedkDir === null) return bindWithoutTools(bridge, [xbApp, xbConnect, xbDiagInfo])
  const options = { until: untilStop(hub) }
  bridge.bindEndpoints(xbApp, makeXBApp(gamedkDir, options))
  bridge.bindEndpoints(xbConnect, makeXBConnect(gamedkDir, options))
  bridge.bindEndpoints(xbDiagInfo, makeXBDiagInfo(gamedkDir, options))
}

/** Returns the queue of installs, or null without the tools. */
function startInstalls(hub: Hub, gamedkDir: string | null): InstallQueue<XboxInstallCommand> | null {
  if (gamedkDir === null) {
    hub.bridge.bindEndpoints(xboxInstaller, {
      enqueueInstallation: () => {},
      cancelInstallation: () => {},
      getReadonlyQueue: () => [],
      getStatus: () => null,
    })
    return null
  }
  const publish = publisherOf(hub)
  const queue = makeInstallQueue(XboxInstallCommandHelper.equal)
  askBeforeQuitting(hub, queue)
  whenSomebodyElseComes(hub.use(sessionManager), queue.forgetAll)
  // Subscribed before the runner. So pages learn that a command runs before they learn that it was added, and learn of
  // its end before its status is cleared.
  queue.events.subscribe('installingCommandChanged', publish(xboxInstaller.installingCommandChanged))
  const logs = { folder: hub.use(logPlace).folder, prefix: 'xbox_deployment_', clock: hub.machine.clock }
  const runner = makeXboxInstallRunner({ queue, gamedkDir, logs })
  queue.events.subscribe('enqueue', publish(xboxInstaller.enqueuePub))
  queue.events.subscribe('cancelled', publish(xboxInstaller.cancelPub))
  runner.events.subscribe('status', publish(xboxInstaller.status))
  runner.events.subscribe('message', publish(xboxInstaller.message))
  runner.events.subscribe('error', publish(xboxInstaller.error))
  hub.onStop(runner.stop)
  hub.bridge.bindEndpoints(xboxInstaller, {
    enqueueInstallation: queue.enqueue,
    cancelInstallation: queue.cancel,
    getReadonlyQueue: queue.getReadonlyQueue,
    getStatus: runner.getStatus,
  })
  return queue
}

/** Cancels the waiting installs first. Otherwise the next one would start when the running one ends. */
function cancelInstallsOf(address: string, queue: InstallQueue<XboxInstallCommand>): void {
  const running = queue.installingCommand
  const waiting = queue.getReadonlyQueue().filter((command) => command !== running)
  for (const command of [...waiting, running]) {
    if (command?.deviceAddress === address) queue.cancel(command)
  }
}

function bindDevices(hub: Hub, devices: XboxDeviceManager, settled: () => Promise<unknown>): void {
  const publish = publisherOf(hub)
  devices.events.subscribe('add', publish(xboxManager.add))
  devices.events.subscribe('remove', publish(xboxManager.remove))
  devices.events.subscribe('update', publish(xboxManager.update))
  devices.xboxOneDefault.events.subscribe('update', publish(xboxManager.setDefaultXboxOne))
  devices.xsxDefault.events.subscribe('update', publish(xboxManager.setDefaultXSX))

  /** Replies once the change is on disk. */
  const change =
    <Argument>(make: (argument: Argument) => void) =>
    async (argument: Argument) => {
      make(argument)
      await settled()
    }
  hub.bridge.bindEndpoints(xboxManager, {
    listDevices: () => Object.fromEntries(devices.managedDevices),
    loadXboxOneDefault: () => devices.xboxOneDefault.value,
    loadXSXDefault: () => devices.xsxDefault.value,
    addDevice: change(devices.addDevice),
    updateDevice: change(({ address, data }) => devices.updateDevice(address, data)),
    removeDeviceByAddress: change(({ address }) => devices.removeDeviceByAddress(address)),
    updateXboxOneDefaultDevice: change(({ address }) => devices.xboxOneDefault.update(address)),
    updateXSXDefaultDevice: change(({ address }) => devices.xsxDefault.update(address)),
  })
}

export const xboxFeature: Feature = {
  name: 'Xbox devkits',
  channels: Object.values(channels),
  async start(hub) {
    const { clock, env } = hub.machine
    const devices = makeXboxDeviceManager()
    const settled = await bindToStorage(devices, hub.use(dataDirPaths).getAppDataDir(), clock)
    hub.onStop(settled)
    const gamedkDir = await checkAndGetValidGameDKDir(readVariable(env, 'GameDK'))
    bindTools(hub, gamedkDir)
    const queue = startInstalls(hub, gamedkDir)
    // Cancels the installs first, so that pages learn about that before the devkit disappears.
    if (queue) devices.events.subscribe('remove', ({ address }) => cancelInstallsOf(address, queue))
    bindDevices(hub, devices, settled)
  },
}
