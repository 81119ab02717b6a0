/** iOS devices that are attached to this machine, through the tools that the hub ships. */
import { iOSChannel } from '../../../shared/devkits/ios/channels.ts'
import { IosInstallCommandHelper } from '../../../shared/devkits/ios/records.ts'
import type { Feature } from '../../frame/hub.ts'
import { logPlace } from '../../frame/logs/log-place.ts'
import { partLog } from '../../frame/logs/logs.ts'
import { getIosCLIPath } from '../../frame/tool-paths.ts'
import { startInstaller } from '../installer/installer.ts'
import { makeCommandServer } from '../tools/serve-command.ts'
import { untilStop } from '../tools/until-stop.ts'
import { getListDevkitTarget } from './device-list.ts'
import { iosInstallSteps } from './install-steps.ts'

const log = partLog('iOSInstallRunner')

export const iosFeature: Feature = {
  name: 'iOS devices',
  channels: Object.values(iOSChannel),
  start(hub) {
    const { bridge, libs, machine } = hub
    const tools = getIosCLIPath(libs)
    const logs = { folder: hub.use(logPlace).folder, prefix: 'IosLog_', clock: machine.clock }
    const serve = makeCommandServer({
      label: 'IosManager',
      logs,
      publish: bridge.makePublisher(iOSChannel.common.onError).sendToAll,
    })
    const options = { clock: machine.clock, until: untilStop(hub) }
    bridge.bindEndpoints(iOSChannel.common, {
      getListDevkitTarget: serve(() => getListDevkitTarget(tools, options), { isPolled: true }),
    })
    const { runner } = startInstaller(hub, iOSChannel.installer, {
      equal: IosInstallCommandHelper.equal,
      steps: iosInstallSteps(tools.ideviceInstaller, logs),
    })
    runner?.events.subscribe('error', (failure) => log.error('makeRunner', failure))
  },
}
