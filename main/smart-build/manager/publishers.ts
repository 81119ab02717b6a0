/** Publishes the changes of smart builds to the pages. */
import type { MappedPublication } from '../../../shared/bridge/channels.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { MapResourceLock } from '../../../shared/core/locks.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { makePace } from './pace.ts'
import type { SmartBuildEvents, SmartBuildManagerState } from './state.ts'

/** Lets only one message per control through in each turn of the event loop. */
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

/**
 * The tool reports its progress with every file, far more often than a page can show it. The newest message is kept
 * for pages that start to watch later.
 */
function makeProgressPublishers(bridge: MainBridge, state: SmartBuildManagerState, clock: Clock): void {
  const { events } = state
  const pace = makePace(clock)

  function forward<Name extends ProgressName>(
    name: Name,
    channel: MappedPublication<SmartBuildEvents[Name]['progress']>,
    lock: Pick<MapResourceLock, 'isLocked'>,
  ): void {
    const publisher = bridge.makeMappedPublisher(channel)
    const newest = new Map<string, () => void>()
    events.subscribe(name, ({ controlId, progress }) => {
      const send = () => publisher.publish(controlId, progress)
      if (lock.isLocked(controlId)) newest.set(controlId, send)
      pace.tell(controlId, send)
    })
    events.subscribe('activity', ({ controlId }) => {
      if (!lock.isLocked(controlId)) newest.delete(controlId)
    })
    publisher.events.subscribe('update', () => {
      for (const { id } of publisher.triggerPublishAll()) {
        const send = newest.get(id)
        if (send) pace.tell(id, send)
      }
    })
  }
  forward('download', SmartBuildChannels.downloadingStatus, state.downloadSimpleMap)
  forward('staging', SmartBuildChannels.stagingStatus, state.stagingMap)
  forward('verify', SmartBuildChannels.verifyStatus, state.verifyMap)
  forward('repair', SmartBuildChannels.repairStatus, state.repairMap)
  events.subscribe('activity', ({ controlId }) => pace.hurry(controlId))
}

function makeActivityPublisher(bridge: MainBridge, { events, executingMap }: SmartBuildManagerState): void {
  const publisher = bridge.makeMappedPublisher(SmartBuildChannels.activity)
  const mayPass = makeTurnGate()
  events.subscribe('activity', ({ controlId }) => {
    if (mayPass(controlId)) publisher.publish(controlId, null)
  })
  const tellOfGame = ({ id }: { id: string }) => publisher.publish(id, null)
  executingMap.events.subscribe('locked', tellOfGame)
  executingMap.events.subscribe('unlocked', tellOfGame)
}

function makeFinishPublishers(bridge: MainBridge, { events, executingMap }: SmartBuildManagerState): void {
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

export function makeSmartBuildPublishers(
  bridge: MainBridge,
  state: SmartBuildManagerState,
  clock: Clock,
): void {
  const errors = bridge.makeMappedPublisher(SmartBuildChannels.errorStatus)
  state.events.subscribe('error', ({ controlId, details }) => errors.publish(controlId, details))
  const logs = bridge.makeMappedPublisher(SmartBuildChannels.subprocessLog)
  state.events.subscribe('subprocessLog', ({ controlId, message }) => logs.publish(controlId, message))
  makeProgressPublishers(bridge, state, clock)
  makeActivityPublisher(bridge, state)
  makeFinishPublishers(bridge, state)
}
