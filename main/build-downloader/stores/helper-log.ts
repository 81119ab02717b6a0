/**
 * The last known state of all downloads on this machine. Entries are kept for two months after their build is removed.
 */
import path from 'node:path'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import {
  DownloadHelperLogChannels,
  HELPER_LOG_DETAILS,
  HelperLogCodec,
} from '../../../shared/installers/helper-log.ts'
import type { HelperLog, HelperLogReport } from '../../../shared/installers/helper-log.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { forgetLongRemoved, makeControlKeyedStore } from '../../files/control-keyed-store.ts'
import type { ControlKeyedStore } from '../../files/control-keyed-store.ts'
import { bindToStorage } from '../../files/list-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature } from '../../frame/hub.ts'
import { DownloadManagerPathsHelper } from './paths.ts'
import { publishChanges } from './publish-changes.ts'

const DB_DIRECTORY_FILENAME = 'dbHelperLog.json'

export type DownloadHelperLogMap = ControlKeyedStore<HelperLog, HelperLogReport>

/** Keeps the first value of each detail that is not empty. Only the status and the time are updated. */
function merge(report: HelperLogReport, known: HelperLog | null, now: string): HelperLog {
  // If the known entry has an empty detail and the report says `A`, the result is `A`, and a later
  // report of `B` leaves it at `A`. A detail that neither has becomes an empty string, so every
  // detail is present and the cast below holds.
  const details = HELPER_LOG_DETAILS.map((field) => [field, known?.[field] || report[field] || ''])
  return {
    ...(Object.fromEntries(details) as Pick<HelperLog, (typeof HELPER_LOG_DETAILS)[number]>),
    controlId: report.controlId,
    status: report.status,
    datetime: now,
  }
}

export const DownloadHelperLogMapHelper = {
  // The clock is read at each merge, so `datetime` is the time of the latest report and not that
  // of the start.
  make: (clock: Clock = systemClock): DownloadHelperLogMap =>
    makeControlKeyedStore((report, known) => merge(report, known, new Date(clock.now()).toISOString())),
}

function makeDownloadHelperLogMainIpc(bridge: MainBridge, map: DownloadHelperLogMap): void {
  bridge.bindEndpoints(DownloadHelperLogChannels, {
    addOrUpdateHelperLog: (report) => map.addOrUpdate(report),
    getHelperLogByControlId: map.getByControlId,
    syncDirectory: map.syncDirectory,
  })
  publishChanges(bridge, map, DownloadHelperLogChannels.onChange)
}

export const downloadHelperLogFeature: Feature = {
  name: 'download helper log',
  channels: [DownloadHelperLogChannels],
  // The order matters: the endpoints are bound last, so no request from a page reaches the map
  // before the storage is bound and old entries are dropped.
  async start(hub) {
    const map = DownloadHelperLogMapHelper.make(hub.machine.clock)
    const paths = DownloadManagerPathsHelper.make(hub.use(dataDirPaths))
    const storage = await bindToStorage(
      map,
      HelperLogCodec,
      {
        // A function, so the path is worked out when it is called and not here.
        main: () => path.join(paths.getDownloadManagerDataDir(), DB_DIRECTORY_FILENAME),
      },
      hub.machine.clock,
    )
    // Entries with any other status do not count as removed, however old their `datetime` is.
    const isRemoved = ({ status }: HelperLog) => status === 'REMOVED'
    forgetLongRemoved(map, { now: hub.machine.clock.now(), isRemoved })
    // Has the hub call `settled` when it stops, for changes that are still on their way to the
    // file.
    hub.onStop(storage.settled)
    makeDownloadHelperLogMainIpc(hub.bridge, map)
  },
}
