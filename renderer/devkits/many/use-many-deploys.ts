import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { isSameDeploy } from '../../../shared/devkits/playstation/records.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import type { PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { buildLabel } from '../../installation/installation.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { findAddressFault } from '../kit/addresses.ts'
import { waitUntil } from '../kit/wait-until.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'
import { noteInLog } from '../playstation/use-sending.ts'
import { addMissing } from '../ps5/add-missing.ts'
import type { Target } from './targets.ts'
import { isWaiting, useTrackDeploys } from './track-deploys.ts'
import { useForgetArrived } from './use-arrived.ts'

const { deploys, installer, target: tools } = PS5Proxy

/** Returns the command if its install is running, otherwise null. */
async function findInstalling(place: DeployPlace): Promise<PS5InstallCommand | null> {
  const running = await installer.getInstallingCommand()
  return running && isSameDeploy(running, place) ? running : null
}

const setStatus = ({ hostName, appDirectory }: DeployPlace, status: 'cancelled' | 'skipped') =>
  deploys.ps5InstallerUpdateDeviceStatus({ hostName, appDirectory, status })

interface ManyDeploysOptions {
  devkits: ConsoleDevkits
  installation: CardInstallation
  track: Track
  channel: ChannelDetail
  /** The track whose deploys are shown. It may be another track with the same build. */
  trackId: string
}

/** The deploys of a card's build, with the functions that start, skip and cancel them. */
export function useManyDeploys({ devkits, installation, track, channel, trackId }: ManyDeploysOptions) {
  const { entries, read, forget } = useTrackDeploys(trackId)
  const forgetArrived = useForgetArrived()
  const notify = useNotify()
  const { gameInfo, current } = installation

  function note(address: string): void {
    const sdkVersion = devkits.list?.find((devkit) => devkit.address === address)?.sdkVersion ?? null
    noteInLog(`Deploy PS5 to device ${address} with SDK ${sdkVersion} from build ${current?.build.id}`)
  }

  /** Adds the deploy to the list in the main process, from which cards, notices and results read its status. */
  const enter = (
    command: PS5InstallCommand,
    { build, version }: NonNullable<CardInstallation['current']>,
    entry: Pick<PS5InstallerDevice, 'deployStatus' | 'deviceName'>,
  ) =>
    deploys.ps5InstallerAddDevice({
      ...command,
      ...entry,
      track,
      channel,
      buildName: buildLabel(build),
      versionName: version.version_string,
    })

  /** Devkits that the tools do not know yet come last, since one that cannot be reached would delay the others. */
  async function enqueueAll(commands: readonly PS5InstallCommand[]): Promise<void> {
    const isKnown = ({ hostName }: PS5InstallCommand) =>
      devkits.list?.some(({ address }) => address === hostName) ?? false
    const [known, unknown] = [commands.filter(isKnown), commands.filter((command) => !isKnown(command))]
    for (const command of [...known, ...unknown]) await installer.enqueue(command)
  }

  async function send(target: Target): Promise<void> {
    const devices = target.type === 'device' ? [target.device] : target.devices
    const usable = devices.filter(({ ip_address }) => !findAddressFault(ip_address.trim()))
    for (const { name, ip_address } of devices.filter((device) => !usable.includes(device)))
      notify.warn(`${name}: ${findAddressFault(ip_address.trim())}`)
    if (!current || usable.length === 0) return
    const group = target.type === 'group' && { id: target.group.id, name: target.group.name }
    try {
      await forget()
      const commands = usable.map(({ id, ip_address }) => ({
        hostName: ip_address.trim(),
        appDirectory: current.folder,
        additionalData: { gameName: gameInfo.game.name, deviceId: id, trackId: track.id },
        automationOption: { withLaunch: false as const },
        ...(group && { deviceGroup: group }),
      }))
      // The runner needs an entry for each devkit before it starts with that devkit.
      for (const [at, command] of commands.entries()) {
        note(command.hostName)
        await enter(command, current, { deployStatus: 'enqueue', deviceName: usable[at]!.name })
      }
      // Not awaited, since the tools may take minutes for a devkit that is off.
      addMissing(devkits, usable).catch(reportTo('[devkits] / add'))
      await enqueueAll(commands)
      // Until the new list is read, the card would offer to deploy again.
      await read()
    } catch (error) {
      reportTo('[devkits] / enqueue')(error)
      notify.warn('The build could not be sent')
    }
  }

  /** Does nothing once the install has started. From then on, it can only be cancelled. */
  async function skip(entry: PS5InstallerDevice): Promise<void> {
    if (await findInstalling(entry)) return
    await installer.cancel(entry)
    await setStatus(entry, 'skipped')
    forgetArrived()
  }

  /** Does nothing if the install has already ended. */
  async function cancel(place: DeployPlace): Promise<void> {
    const command = await findInstalling(place)
    if (!command) return
    const hasEntry = (await read()).some((entry) => isSameDeploy(entry, place))
    // Set first, so that the end of the install is not shown as a failure. Automatic deploys have no entry yet, so
    // this adds one.
    if (hasEntry) await setStatus(place, 'cancelled')
    else if (current) await enter(command, current, { deployStatus: 'cancelled', deviceName: '' })
    tools.disconnect(place.hostName).catch(reportTo('[devkits] / disconnect'))
    const hasEnded = await waitUntil(async () => !(await findInstalling(place)))
    // The tool has not noticed that its devkit was disconnected.
    if (!hasEnded) await installer.cancel(command)
  }

  return {
    entries,
    forget,
    send,
    skip,
    cancel,
    /** Skips the waiting ones first, so that none of them starts. */
    async cancelAll(): Promise<void> {
      const now = await read()
      for (const entry of now.filter(isWaiting)) await skip(entry)
      const running = await installer.getInstallingCommand()
      if (running && now.some((entry) => isSameDeploy(entry, running))) await cancel(running)
    },
  }
}

export type ManyDeploys = ReturnType<typeof useManyDeploys>
