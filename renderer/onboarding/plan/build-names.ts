/** How the studio's builds will be called, shown with samples. */
import type { SourceControlMgmSoftware } from '../../../shared/api/game-setups/records.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { dayjs } from '../../foundation/dates/dates.ts'
import type { Configuration, Part } from './setup-form.ts'

type SourceControl = NameOf<typeof SourceControlMgmSoftware>

/** What a version is called in each system for source control. */
export const BuildVersionType: Readonly<Record<SourceControl, string>> = {
  PERFORCE: 'Changelist',
  GIT: 'Commit Hash',
  TEAMCITY: 'Build Number',
  SVN: 'Semantic Versioning',
}

const samples: Readonly<Record<SourceControl, string>> = {
  PERFORCE: 'CL_123456',
  GIT: 'abc1234',
  TEAMCITY: 'build_20250305.1',
  SVN: '1.2.3',
}

/** Undefined until the member has chosen a system. */
export const sampleVersionBySCMS = (scms: SourceControl | ''): string | undefined =>
  scms === '' ? undefined : samples[scms]

interface SampleBuild {
  buildNameConvention: readonly Part[]
  platform: string
  configuration?: Configuration
}

export function generateBuildNameConvention({
  buildNameConvention,
  platform,
  configuration = 'DEBUG',
}: SampleBuild): string {
  const values: Record<Part, string> = {
    VERSION: '0.0.1',
    PLATFORM: platform,
    CONFIGURATION: configuration.toLowerCase(),
    DATE: dayjs().format('DD.MM.YYYY'),
  }
  return buildNameConvention.map((part) => values[part]).join('-')
}
