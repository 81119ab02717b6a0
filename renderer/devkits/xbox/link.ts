/** Reads the details of devkits that are reachable. */
import { inTurn } from '../../../shared/core/in-turn.ts'
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import type { XBConnectInfo, XBDiagInfoResult } from '../../../shared/devkits/xbox/records.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { trackInstallationAutomationEvents } from '../../installation-orchestration/automation/automation.ts'
import type { PollAnswer } from '../kit/poll.ts'
import { orFailure } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { makeDefault, readRegistered } from './devkits.ts'
import type { XboxType } from './devkits.ts'

const { xbConnect, xbDiagInfo, xboxManager } = XboxProxy

export interface XboxLink {
  /** The addresses of the console, its system and its games. */
  alias: XBConnectInfo
  /** Null if the details could not be read. */
  info: XBDiagInfoResult | null
}

const PAUSE_MS = 1000
const runInTurn = inTurn()

/** Asks one devkit at a time, with a pause in between. */
function askInTurn<Told>(ask: () => Promise<Told>): Promise<Told> {
  const told = runInTurn(ask)
  void runInTurn(() => sleep(PAUSE_MS))
  return told
}

/** The tools print addresses such as "SERIES-QA@10.20.0.51". */
const toAddress = (told: string): string => told.slice(told.indexOf('@') + 1)

const typeOf = ({ consoleType }: XBDiagInfoResult): XboxType =>
  consoleType === 'ScarlettDevkit' ? 'xsx' : 'xboxonegdk'

/**
 * Removes the second entry of a console that was added twice. The remaining entry gets its name, and becomes the
 * default if the removed one was.
 */
async function joinTwins(leaving: string, staying: string): Promise<void> {
  const { devices, defaults } = await readRegistered()
  const [one, other] = [devices[leaving], devices[staying]]
  if (one?.deviceName && other && !other.deviceName)
    await xboxManager.updateDevice({ address: staying, data: { ...other, deviceName: one.deviceName } })
  for (const type of ['xsx', 'xboxonegdk'] as const)
    if (defaults[type] === leaving) await makeDefault(staying, type)
  await xboxManager.removeDeviceByAddress({ address: leaving })
}

/** Saves what the devkit reports if that differs from the stored data. */
async function correct(address: string, { alias: { system }, info }: XboxLink): Promise<void> {
  const devices = await xboxManager.listDevices()
  const device = devices[address]
  if (!device) return
  if (system !== address && devices[system]) return joinTwins(address, system)
  const consoleType = info ? typeOf(info) : device.consoleType
  if (consoleType === device.consoleType) return
  trackInstallationAutomationEvents.emit('deviceDataChanged', address)
  await xboxManager.updateDevice({ address, data: { ...device, consoleType } })
}

async function reach(address: string): Promise<PollAnswer<XboxLink | null>> {
  const reached = await xbConnect.query({ address })
  if (!reached) return orFailure<XboxLink>(null)
  if (isLeft(reached)) return right(null)
  const { host, system, title } = reached.right
  const told = await xbDiagInfo.index({ deviceAddress: address })
  const link = {
    alias: { host: toAddress(host), system: toAddress(system), title: toAddress(title) },
    info: told && rightOrNull(told),
  }
  await correct(address, link)
  return right(link)
}

/** By the devkit's address. Null while the devkit is unreachable. */
export const useXboxLink = polled({
  everyMs: 3000,
  read: (address: string) => askInTurn(() => reach(address)),
})
