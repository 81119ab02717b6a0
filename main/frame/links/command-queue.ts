/** Holds redirect commands until a page is ready to act on them. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { CommandQueueMapChannels } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { Publisher } from '../../bridge/publisher.ts'

export interface CommandQueue {
  readonly events: BaseAppEvent<{ enqueue: RedirectCommand; change: null; pop: RedirectCommand }>
  enqueue(command: RedirectCommand): void
  /** Keeps only the commands for which `isKept` returns true. */
  filter(isKept: (command: RedirectCommand) => boolean): void
  peek(): RedirectCommand | null
  pop(): RedirectCommand | null
  has(command: RedirectCommand): boolean
}

export function makeCommandQueue(): CommandQueue {
  const events: CommandQueue['events'] = new BaseAppEvent()
  let commands: RedirectCommand[] = []
  return {
    events,
    enqueue(command) {
      commands.push(command)
      events.emit('enqueue', command)
    },
    filter(isKept) {
      commands = commands.filter(isKept)
      events.emit('change', null)
    },
    peek: () => commands[0] ?? null,
    pop() {
      const command = commands.shift()
      if (!command) return null
      events.emit('pop', command)
      return command
    },
    has: (command) => commands.includes(command),
  }
}

export function makeCommandQueueMapMainIpc(bridge: MainBridge): {
  commandQueue: { redirectPage: CommandQueue }
  redirectPagePublisher: Publisher<RedirectCommand>
} {
  const redirectPage = makeCommandQueue()
  bridge.bindEndpoints(CommandQueueMapChannels, { peek: redirectPage.peek, pop: redirectPage.pop })
  const redirectPagePublisher = bridge.makePublisher(CommandQueueMapChannels.onCall)
  redirectPage.events.subscribe('enqueue', redirectPagePublisher.sendToAll)
  return { commandQueue: { redirectPage }, redirectPagePublisher }
}
