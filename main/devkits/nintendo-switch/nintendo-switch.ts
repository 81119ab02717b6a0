/** Nintendo Switch devkits in the member's network, through the vendor's SDK. */
import { nintendoSwitchChannel } from '../../../shared/devkits/nintendo-switch/channels.ts'
import { NintendoSwitchInstallCommandHelper } from '../../../shared/devkits/nintendo-switch/records.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import { logPlace } from '../../frame/logs/log-place.ts'
import { readVariable } from '../../frame/read-variable.ts'
import { startInstaller } from '../installer/installer.ts'
import type { Failure } from '../tools/failure.ts'
import { makeCommandServer } from '../tools/serve-command.ts'
import { untilStop } from '../tools/until-stop.ts'
import { controlTargetPath, makeControlTarget } from './control-target.ts'
import { nintendoSwitchInstallSteps } from './install-steps.ts'

const { common, installer } = nintendoSwitchChannel

function bindControlTarget(hub: Hub, tool: string | null): void {
  const { bridge, machine } = hub
  const serveCommand = makeCommandServer({
    label: 'NintendoSwitchManager',
    logs: { folder: hub.use(logPlace).folder, prefix: 'NintendoSwitchLog_', clock: machine.clock },
    publish: bridge.makePublisher(common.onError).sendToAll,
  })
  const serve = <Argument, Answer>(
    run?: (argument: Argument) => Promise<Result<Failure, Answer>>,
    options?: { isPolled: boolean },
  ) => (run ? serveCommand(run, options) : () => null)
  const target = tool === null ? null : makeControlTarget(tool, machine.clock, untilStop(hub))
  bridge.bindEndpoints(common, {
    getConnectionStatus: serve(target?.getConnectionStatus),
    discoverDevkitTarget: serve(target?.discoverDevkitTarget),
    getListDevkitTarget: serve(target?.getListDevkitTarget, { isPolled: true }),
    getDefaultDevkit: serve(target?.getDefaultDevkit, { isPolled: true }),
    setDefaultDevkit: serve(target?.setDefaultDevkit),
    registerDevkit: serve(target?.registerDevkit),
    removeDevkit: serve(target?.removeDevkit),
    connectDevkit: serve(target?.connectDevkit),
    disconnectDevkit: serve(target?.disconnectDevkit),
    getFirmwareVersion: serve(target?.getFirmwareVersion),
  })
}

export const nintendoSwitchFeature: Feature = {
  name: 'Nintendo Switch devkits',
  channels: Object.values(nintendoSwitchChannel),
  start(hub) {
    const sdkRoot = readVariable(hub.machine.env, 'NINTENDO_SDK_ROOT')
    const tool = sdkRoot ? controlTargetPath(sdkRoot) : null
    bindControlTarget(hub, tool)
    startInstaller(hub, installer, {
      equal: NintendoSwitchInstallCommandHelper.equal,
      steps: tool === null ? null : nintendoSwitchInstallSteps(tool),
    })
  },
}
