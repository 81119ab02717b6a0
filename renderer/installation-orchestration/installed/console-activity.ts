/**
 * The folders that consoles and phones are using: a deploy is queued or running, or the game runs from there. The
 * queues are in the main process, so they survive a reload of the page.
 */
import { useSyncExternalStore } from 'react'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import {
  AndroidProxy,
  IosManagerProxy,
  NintendoSwitchManagerProxy,
  PS4Proxy,
  PS5Proxy,
  XboxProxy,
} from '../../foundation/proxies/proxies.ts'

const { xboxInstaller } = XboxProxy

const launchers = [PS4Proxy.launcher, PS5Proxy.launcher]
const installers = [
  PS4Proxy.installer,
  PS5Proxy.installer,
  AndroidProxy.installer,
  NintendoSwitchManagerProxy.installer,
  IosManagerProxy.installer,
]

type Command = { appDirectory: string } | { appPath: string }

const folderOf = (command: Command): string => ('appPath' in command ? command.appPath : command.appDirectory)

/** Without a platform's tools the answer is null. An error counts as no folders. */
async function askFolders(): Promise<readonly string[]> {
  const answers = await Promise.allSettled<Command[] | Command | null | void>([
    xboxInstaller.getReadonlyQueue(),
    ...installers.map(({ getReadonlyQueue }) => getReadonlyQueue()),
    ...launchers.map(({ getStatus }) => getStatus()),
  ])
  return answers.flatMap((answer) => {
    const commands = (answer.status === 'fulfilled' && answer.value) || []
    return [commands].flat().map(folderOf)
  })
}

/** Asks the main process. Use this for decisions. */
export const isOnConsole = async (folder: string): Promise<boolean> => (await askFolders()).includes(folder)

const events = new BaseAppEvent<{ change: null }>()
let known: readonly string[] = []

/** Keeps `isKnownOnConsole` up to date for the cards. */
export function followConsoles(): Unsubscribe {
  async function update(): Promise<void> {
    known = await askFolders()
    events.emit('change', null)
  }
  const follow = () => void update().catch(reportTo('[installed] / consoles'))
  const { enqueuePub, cancelPub, installingCommandChanged } = xboxInstaller
  const stops = [enqueuePub(follow), cancelPub(follow), installingCommandChanged(follow)]
  for (const { onEnqueue, onCancelled, onInstallingCommandChanged } of installers)
    stops.push(onEnqueue(follow), onCancelled(follow), onInstallingCommandChanged(follow))
  for (const { onStatusChanged } of launchers) stops.push(onStatusChanged(follow))
  follow()
  return () => stops.forEach((stop) => stop())
}

export const onConsolesChange = (tell: () => void): Unsubscribe => events.subscribe('change', tell)
export const isKnownOnConsole = (folder: string): boolean => known.includes(folder)

export const useIsOnConsole = (folder: string): boolean =>
  useSyncExternalStore(onConsolesChange, () => isKnownOnConsole(folder))
