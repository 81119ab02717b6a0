/** The CI pipeline and the build number of a hub build. The self-updater compares the numbers. */
import { decodeJson, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { left, right } from '../core/result.ts'
import type { Result } from '../core/result.ts'

export const TXYBuildConfigurationInfoCodec = record(
  { provider: text, gitHash: text, CI_PIPELINE_ID: text, CI_PROJECT_PATH: text },
  'TXYBuildConfigurationInfo',
)

export const LatestManifestBuildConfigurationCodec = record(
  { buildConfiguration: optional(record({ info: TXYBuildConfigurationInfoCodec, number: text })) },
  'LatestManifestBuildConfiguration',
)
export type LatestManifestBuildConfiguration = TypeOf<typeof LatestManifestBuildConfigurationCodec>

/** Valid only if both info and number are given or both are empty. */
function fromRawParam(
  infoJson: string | undefined,
  rawNumber: string | undefined,
): Result<null, LatestManifestBuildConfiguration> {
  const infoText = infoJson?.trim() ?? ''
  const number = rawNumber?.trim() ?? ''
  if (infoText === '' && number === '') return right({})
  const info = decodeJson(TXYBuildConfigurationInfoCodec, infoText)
  return info && number !== '' ? right({ buildConfiguration: { info, number } }) : left(null)
}

export const LatestManifestBuildConfiguration = { fromRawParam }
