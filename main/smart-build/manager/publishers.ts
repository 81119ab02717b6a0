/** What the pages hear of smart builds. */
import type { MappedPublication } from '../../../shared/bridge/channels.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { SmartBuildEvents, SmartBuildState } from './state.ts'

/** Lets one message for each control through in a turn of the event loop. */
function makeTurnGate() {
  const passed = new Set<string>()
  return (controlId: string): boolean => {
    if (passed.has(controlId)) return false
    passed.add(controlId)
    setImmediate(() => passed.delete(controlId))
    return true
  }
}

type ProgressName = 'download' | 'staging' | 'verify' | 'repair'

/** The tool tells of its progress far more often than a page can show it. */
function makeProgressPublishers(bridge: MainBridge, { events }: SmartBuildState): void {
  const mayPass = makeTurnGate()
  const forward = <Name extends ProgressName>(
    name: Name,
    channel: MappedPublication<SmartBuildEvents[Name]['progress']>,
  ) => {
    const publisher = bridge.makeMappedPublisher(channel)
    events.subscribe(name, ({ controlId, progress }) => {
      if (mayPass(controlId)) publisher.publish(controlId, progress)
    })
  }
  forward('download', SmartBuildChannels.downloadingStatus)
  forward('staging', SmartBuildChannels.stagingStatus)
  forward('verify', SmartBuildChannels.verifyStatus)
  forward('repair', SmartBuildChannels.repairStatus)
}

function makeActivityPublisher(bridge: MainBridge, { events, executingMap }: SmartBuildState): void {
  const publisher = bridge.makeMappedPublisher(SmartBuildChannels.activity)
  const mayPass = makeTurnGate()
  events.subscribe('activity', ({ controlId }) => {
    if (mayPass(controlId)) publisher.publish(controlId, null)
  })
  const tellOfGame = ({ id }: { id: string }) => publisher.publish(id, null)
  executingMap.events.subscribe('locked', tellOfGame)
  executingMap.events.subscribe('unlocked', tellOfGame)
}

function makeFinishPublishers(bridge: MainBridge, { events, executingMap }: SmartBuildState): void {
  const installed = bridge.makePublisher(SmartBuildChannels.installationFinish)
  const uninstalled = bridge.makePublisher(SmartBuildChannels.uninstallationFinish)
  const idle = bridge.makePublisher(SmartBuildChannels.processFinish)
  const executed = bridge.makePublisher(SmartBuildChannels.executeFinish)
  const purge = bridge.makePublisher(SmartBuildChannels.initiateMaximumSchedule)
  events.subscribe('installationFinish', ({ controlId }) => installed.sendToAll(controlId))
  events.subscribe('uninstalled', uninstalled.sendToAll)
  events.subscribe('processFinish', () => idle.sendToAll('finishQueue'))
  events.subscribe('initiateMaximumSchedule', purge.sendToAll)
  executingMap.events.subscribe('unlocked', ({ id, resource: { controlId } }) =>
    executed.sendToAll({ id, resource: { controlId } }),
  )
}

export function makePublishers(bridge: MainBridge, state: SmartBuildState): void {
  const errors = bridge.makeMappedPublisher(SmartBuildChannels.errorStatus)
  state.events.subscribe('error', ({ controlId, details }) => errors.publish(controlId, details))
  makeProgressPublishers(bridge, state)
  makeActivityPublisher(bridge, state)
  makeFinishPublishers(bridge, state)
}
