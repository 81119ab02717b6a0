/** The state of this machine's builds on devkits, and their deploys. */
import { isLeft, right } from '../../../shared/core/result.ts'
import type { XBAppQueryState } from '../../../shared/devkits/xbox/records.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { deploysOf } from '../kit/deploys.ts'
import { orFailure } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'

const { xbApp, xboxInstaller } = XboxProxy
const { getReadonlyQueue, enqueuePub, cancelPub, installingCommandChanged } = xboxInstaller

export const useXboxDeploys = deploysOf(
  {
    getReadonlyQueue,
    onEnqueue: enqueuePub,
    onCancelled: cancelPub,
    onInstallingCommandChanged: installingCommandChanged,
  },
  ({ appDirectory }) => appDirectory,
)

/** The progress of the running install. */
export const useXboxInstallStatus = polled({
  read: async () => right((await xboxInstaller.getStatus()) ?? null),
  follow: xboxInstaller.status,
})

/** Means that the game is not installed, or that the devkit does not answer. */
export const notThere: XBAppQueryState = { running: false, versionLower: false, packageFullName: '' }

interface Place {
  deviceAddress: string
  appDirectory: string
}

export async function queryAppStateByAddress({
  deviceAddress,
  appDirectory,
}: Place): Promise<XBAppQueryState> {
  const apps = orFailure(await xbApp.list({ deviceAddress }))
  if (isLeft(apps)) return notThere
  const answer = orFailure(await xbApp.query({ deviceAddress, appDirectory, appsList: apps.right }))
  return isLeft(answer) ? notThere : answer.right
}

const useAnswers = polled({
  everyMs: 10_000,
  follow: installingCommandChanged,
  read: async (question: string) => right(await queryAppStateByAddress(JSON.parse(question) as Place)),
})

/** Returns the state of the game on a devkit, in any version. Does not poll without an address. */
export const useXboxBuild = (deviceAddress: string | null, appDirectory: string) =>
  useAnswers(deviceAddress === null ? null : JSON.stringify({ deviceAddress, appDirectory }))
