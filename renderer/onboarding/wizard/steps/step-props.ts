import type { SetupGameFormState } from '../../plan/setup-form.ts'
import type { OfferedPlatforms } from '../use-offered-platforms.ts'

export interface StepProps {
  state: SetupGameFormState
  setState(change: Partial<SetupGameFormState>): void
  platforms: OfferedPlatforms
}
