/** Records when downloads and games were started, and reports the downloads that are interrupted when the hub quits. */
import path from 'node:path'

import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import {
  DownloadTelemetryChannels,
  PlayTelemetryChannels,
  TelemetryCodec,
} from '../../../shared/installers/telemetry.ts'
import type { Telemetry } from '../../../shared/installers/telemetry.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { forgetLongRemoved } from '../../files/control-keyed-store.ts'
import { bindToStorage } from '../../files/list-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import { sessionManager } from '../../frame/session/session.ts'
import { downloadManager } from '../manager/download-manager.ts'
import { controlBindings } from '../stores/control-binding-map.ts'
import { DownloadManagerPathsHelper } from '../stores/paths.ts'
import { publishChanges } from '../stores/publish-changes.ts'
import { DownloadTelemetryMapHelper, PlayTelemetryMapHelper } from './telemetry-maps.ts'
import type { DownloadTelemetryMap, PlayTelemetryMap } from './telemetry-maps.ts'
import { sendUnfinishedTelemetry } from './unfinished-downloads.ts'

const DB_DIRECTORY_FILENAME = 'dbtelemetry.json'

function makeDownloadTelemetryMainIpc(bridge: MainBridge, map: DownloadTelemetryMap): void {
  bridge.bindEndpoints(DownloadTelemetryChannels, {
    addOrUpdateTelemetry: (report) => map.addOrUpdate(report),
    getTelemetryByControlId: map.getByControlId,
    syncDirectory: map.syncDirectory,
  })
  publishChanges(bridge, map, DownloadTelemetryChannels.onChange)
}

function makePlayTelemetryMainIpc(bridge: MainBridge, map: PlayTelemetryMap): void {
  bridge.bindEndpoints(PlayTelemetryChannels, {
    addOrUpdateTelemetry: (report) => map.addOrUpdate(report),
    getTelemetryByControlId: map.getByControlId,
  })
  publishChanges(bridge, map, PlayTelemetryChannels.onChange)
}

async function reportAtQuit(hub: Hub, map: DownloadTelemetryMap): Promise<void> {
  const downloadingTelemetries = map.getAll().filter(({ status }) => status === 'DOWNLOADING')
  if (downloadingTelemetries.length === 0) return
  const session = await hub.use(sessionManager).safeGetSession()
  if (!session) return
  const { clock, fetch } = hub.machine
  await sendUnfinishedTelemetry({
    apiParam: { urls: intoAPIParamURLs(hub.appVars), accessToken: session.access_token, fetch },
    downloadingTelemetries,
    downloadManagerRes: hub.use(downloadManager),
    downloadTelemetryMap: map,
    clock,
  })
}

export const downloadTelemetryFeature: Feature = {
  name: 'download telemetry',
  channels: [DownloadTelemetryChannels],
  async start(hub) {
    const paths = DownloadManagerPathsHelper.make(hub.use(dataDirPaths))
    const map = DownloadTelemetryMapHelper.make(hub.machine.clock)
    const storage = await bindToStorage(
      map,
      TelemetryCodec,
      {
        main: () => path.join(paths.getDownloadManagerDataDir(), DB_DIRECTORY_FILENAME),
      },
      hub.machine.clock,
    )
    const { getByControlId } = hub.use(controlBindings)
    const isRemoved = ({ controlId }: Telemetry) => getByControlId(controlId) === null
    forgetLongRemoved(map, { now: hub.machine.clock.now(), isRemoved })
    makeDownloadTelemetryMainIpc(hub.bridge, map)
    hub.onStop(async () => {
      await reportAtQuit(hub, map)
      await storage.settled()
    })
  },
}

export const playTelemetryFeature: Feature = {
  name: 'play telemetry',
  channels: [PlayTelemetryChannels],
  start(hub) {
    makePlayTelemetryMainIpc(hub.bridge, PlayTelemetryMapHelper.make(hub.machine.clock))
  },
}
