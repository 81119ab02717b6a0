import type { Result } from '../../../shared/core/result.ts'
import { place } from '../../page-shell/page-feature.tsx'
import type { CardInstallation } from '../records.ts'

export interface CustomPlayRequest {
  options: {
    isWithLaunchArgument?: boolean
    enableLaunchWithTXCloudAccount?: boolean
    isWithTarvexAccount?: boolean
  }
  /** Ends once the game has started. A failure has a line for the member, or none. */
  onLaunch(game: {
    launchArgument: string
    additionalEnvVars: Record<string, string>
  }): Promise<Result<string | null, unknown>>
}

interface CustomPlayDialogProps {
  installation: CardInstallation
  param: CustomPlayRequest
  fetchDefaultLaunchArgs(): Promise<Result<unknown, string>>
  onClose(): void
}

/** Where the member chooses how a game starts. The feature of launch options brings it. */
export const CustomPlayDialog = place<CustomPlayDialogProps>()
