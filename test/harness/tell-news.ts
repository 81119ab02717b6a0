/** Sends the hub's own notifications without real devkits and without a full cache. */
import { notificationConsole } from '../../main/devkits/notices/notices.ts'
import type { Hub } from '../../main/frame/hub.ts'
import type { NewNotice } from '../../shared/devkits/notices/records.ts'
import type { DeployStatus } from '../../shared/devkits/ps5/deploys.ts'
import { SelfUpdaterChannels } from '../../shared/frame/updater/channels.ts'
import { SmartBuildChannels } from '../../shared/installers/smart-build-channels.ts'
import type { World } from '../../studio/world/world.ts'

interface Deploy {
  /** The track whose build was deployed. */
  trackId: string
  room?: string
  /** The result for each devkit. */
  results: Record<string, DeployStatus>
}

export function makeSampleDeployNotice(world: World, { trackId, room, results }: Deploy): NewNotice {
  const track = world.tracks.find(({ id }) => id === trackId)!
  const channel = world.channels.find(({ id }) => id === track.channel_id)!
  const build = world.builds.find(({ id }) => id === track.builds[0]?.build_id)
  const version = world.versions.find(({ id }) => id === build?.game_version_id)
  const shown = { buildName: build?.build_name ?? '', versionName: version?.version_string ?? '' }
  const group = room === undefined ? undefined : { id: room, name: room }
  const payload = Object.entries(results).map(([hostName, deployStatus]) => ({
    hostName,
    appDirectory: '',
    additionalData: { gameName: '', trackId, deviceId: hostName },
    ...(group && { deviceGroup: group }),
    deployStatus,
    track,
    channel: { ...channel, viewers: null, groups: null },
    deviceName: hostName,
    ...shown,
  }))
  const devkitDevice = group
    ? ({ type: 'group', id: group.id } as const)
    : ({ type: 'device', id: payload[0]!.hostName } as const)
  return { trackId, type: 'deployment_completed', payload, devkitDevice }
}

/** Reports two deploys: one to a single devkit, and one to a group of which some devkits have failed. */
export function tellOfDeploys(hub: Hub, world: World): void {
  const idOf = (channelName: string, trackName: string) => {
    const channelIds = world.channels.filter(({ name }) => name === channelName).map(({ id }) => id)
    return world.tracks.find(({ name, channel_id }) => name === trackName && channelIds.includes(channel_id))!
      .id
  }
  const { addNotification } = hub.use(notificationConsole)
  addNotification(
    makeSampleDeployNotice(world, {
      trackId: idOf('Console certification', 'Ps5 shipping'),
      room: 'Test room',
      results: {
        '192.0.2.40': 'success',
        '192.0.2.41': 'success',
        '192.0.2.42': 'failed',
        '192.0.2.45': 'skipped',
        '192.0.2.46': 'cancelled',
      },
    }),
  )
  addNotification(
    makeSampleDeployNotice(world, {
      trackId: idOf('Nightly', 'Debug'),
      results: { '192.0.2.40': 'success' },
    }),
  )
}

/** Reports that the cache of smart builds is too large: its clean-up waits for a job, and then starts. */
export function tellOfCleanUp({ bridge, machine }: Hub): void {
  const { sendToAll } = bridge.makePublisher(SmartBuildChannels.initiateMaximumSchedule)
  const now = machine.clock.now()
  sendToAll({ timestamp: now - 65_000, status: 'queue' })
  sendToAll({ timestamp: now, status: 'running' })
}

/** Reports that an update of the hub was downloaded and can be installed. */
export function tellOfUpdate({ bridge }: Hub): void {
  const { sendToAll } = bridge.makePublisher(SelfUpdaterChannels.onStateChange)
  const version = '99.0.0'
  const offer = { version, arch: 'x64', platform: 'win32', fileName: '', checksum: { alg: '', hex: '' } }
  const difference = {
    currentVersion: '1.0.0',
    latestGreaterThanCurrent: true,
    differentLatestAvailable: true,
    differentBuildConfigurationNumber: false,
  }
  sendToAll({ kind: 'UPDATE_DOWNLOADED', manifestResult: [offer, difference] })
}
