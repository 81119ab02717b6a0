/**
 * The installs of one platform: a queue that the pages fill, and the runner that installs one build after the other.
 *
 *   startInstaller(hub, channels.installer, { equal, steps: androidInstallSteps(sdkDir) })
 */
import type { Publication } from '../../../shared/bridge/channels.ts'
import type { InstallerChannels } from '../../../shared/devkits/installer.ts'
import type { Hub } from '../../frame/hub.ts'
import { sessionManager, whenSomebodyElseComes } from '../../frame/session/session.ts'
import { runningWork } from '../../frame/window/window.ts'
import { makeInstallQueue } from './install-queue.ts'
import type { InstallQueue } from './install-queue.ts'
import { makeInstallRunner } from './install-runner.ts'
import type { InstallRunner } from './install-runner.ts'
import type { InstallSteps } from './install-steps.ts'

export interface Installer<Command, Message = never> {
  queue: InstallQueue<Command>
  /** Null without the platform's tools. */
  runner: InstallRunner<Command, Message> | null
}

interface InstallerOptions<Command, Message> {
  /** Whether two commands are the same install, even if other fields differ. */
  equal: InstallQueue<Command>['equal']
  /** Null without the platform's tools. The commands then wait forever. */
  steps: InstallSteps<Command, Message> | null
}

/**
 * Makes the hub ask before a quit ends these installs. The devkit may be left without any build, since the old one is
 * removed first. Not for a platform without tools, whose queue never becomes empty.
 */
export function askBeforeQuitting(
  hub: Pick<Hub, 'use'>,
  { getReadonlyQueue }: Pick<InstallQueue<unknown>, 'getReadonlyQueue'>,
): void {
  const loss = 'Builds on their way to devkits will not arrive.'
  hub.use(runningWork).add(() => getReadonlyQueue().length > 0, loss)
}

export function startInstaller<Command, Message = never>(
  hub: Pick<Hub, 'bridge' | 'machine' | 'onStop' | 'use'>,
  channels: InstallerChannels<Command, Message>,
  { equal, steps }: InstallerOptions<Command, Message>,
): Installer<Command, Message> {
  const { bridge, machine, onStop } = hub
  const queue = makeInstallQueue(equal)
  whenSomebodyElseComes(hub.use(sessionManager), queue.forgetAll)
  // The runner subscribes first, so that pages learn that a command runs before they learn that it was added.
  const runner = steps && makeInstallRunner(queue, steps, machine.clock)
  bridge.bindEndpoints(channels, {
    enqueue: queue.enqueue,
    cancel: queue.cancel,
    getReadonlyQueue: queue.getReadonlyQueue,
    getInstallingCommand: () => queue.installingCommand,
  })
  if (!runner) return { queue, runner }
  askBeforeQuitting(hub, queue)
  onStop(runner.stop)
  const publish = <Payload>(publication: Publication<Payload>) => bridge.makePublisher(publication).sendToAll
  queue.events.subscribe('enqueue', publish(channels.onEnqueue))
  queue.events.subscribe('cancelled', publish(channels.onCancelled))
  queue.events.subscribe('installingCommandChanged', publish(channels.onInstallingCommandChanged))
  runner.events.subscribe('message', publish(channels.onMessage))
  runner.events.subscribe('error', publish(channels.onError))
  return { queue, runner }
}
