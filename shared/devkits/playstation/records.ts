/** What the tools of both consoles tell in the same form, and what the page asks of both. */
import { optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { DevkitAddressCodec, InstallationAutomationCodec } from '../installer.ts'

/** A game, in a package file or on a devkit. */
export const PackageCodec = record({ titleId: text, titleName: text, version: text, contentId: text })
export type Package = TypeOf<typeof PackageCodec>

/** How a tool that did start has ended. */
export interface ToolResult {
  exitCode: number | null
  stdout: string
  stderr: string
}

/** The fields that the install commands of both consoles have. */
export const installCommandFields = {
  hostName: DevkitAddressCodec,
  appDirectory: text,
  automationOption: optional(InstallationAutomationCodec),
}

/** One build is on its way to a devkit once. */
export const isSameDeploy = (one: DeployPlace, other: DeployPlace): boolean =>
  one.hostName === other.hostName && one.appDirectory === other.appDirectory

export interface DeployPlace {
  hostName: string
  appDirectory: string
}
