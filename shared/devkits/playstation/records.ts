/** Records that PS4 and PS5 share. */
import { optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { DevkitAddressCodec, InstallationAutomationCodec } from '../installer.ts'

/** A game in a package file or on a devkit. */
export const PackageCodec = record({ titleId: text, titleName: text, version: text, contentId: text })
export type Package = TypeOf<typeof PackageCodec>

/** The result of a tool that was started. */
export interface ToolResult {
  exitCode: number | null
  stdout: string
  stderr: string
}

/** The fields that the install commands of PS4 and PS5 share. */
export const installCommandFields = {
  hostName: DevkitAddressCodec,
  appDirectory: text,
  automationOption: optional(InstallationAutomationCodec),
}

/** True for two deployments of the same build to the same devkit. */
export const isSameDeploy = (one: DeployPlace, other: DeployPlace): boolean =>
  one.hostName === other.hostName && one.appDirectory === other.appDirectory

export interface DeployPlace {
  hostName: string
  appDirectory: string
}
