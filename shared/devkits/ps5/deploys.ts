/** Deployments that the page has started. There is one per devkit and build folder. */
import { nameOf, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { ChannelDetailCodec } from '../../api/channels/records.ts'
import { TrackCodec } from '../../api/tracks/records.ts'
import { isSameDeploy } from '../playstation/records.ts'
import { PS5InstallCommandCodec } from './records.ts'

export const PS5InstallerDeployStatus = Enum(
  /** Cancelled by the member while it was running. */
  'cancelled',
  'success',
  /** Removed from the queue by the member before it started. */
  'skipped',
  'enqueue',
  'failed',
  'in_progress',
)
export type DeployStatus = NameOf<typeof PS5InstallerDeployStatus>

export const PS5InstallerDeviceCodec = record({
  ...PS5InstallCommandCodec.fields,
  deployStatus: nullable(nameOf(PS5InstallerDeployStatus)),
  track: TrackCodec,
  channel: ChannelDetailCodec,
  deviceName: text,
  buildName: text,
  versionName: text,
})
export type PS5InstallerDevice = TypeOf<typeof PS5InstallerDeviceCodec>

export const PS5InstallerDeviceListHelper = { equal: isSameDeploy }
