import type { ComponentType } from 'react'

import { LONGEST_GAME_NAME, nameOfGame } from '../../plan/setup-form.ts'
import type { SetupGameFormState, Step } from '../../plan/setup-form.ts'
import { BuildSettingsStep } from './build-settings-step.tsx'
import { ChannelSettingsStep } from './channel-settings-step.tsx'
import { GameSettingsStep } from './game-settings-step.tsx'
import { IntegrationSettingsStep } from './integration-settings-step.tsx'
import type { StepProps } from './step-props.ts'

interface StepOfWizard {
  Form: ComponentType<StepProps>
  isComplete(state: SetupGameFormState): boolean
}

export const steps: Record<Step, StepOfWizard> = {
  GAME: {
    Form: GameSettingsStep,
    isComplete(state) {
      const name = nameOfGame(state)
      return name !== '' && name.length <= LONGEST_GAME_NAME && state.platformList.length > 0
    },
  },
  BUILD: {
    Form: BuildSettingsStep,
    isComplete: ({ buildNameFormat }) => buildNameFormat.length > 0,
  },
  CHANNEL: {
    Form: ChannelSettingsStep,
    isComplete: ({ configurationSupport, organiseChannelBy, organizeTrackBy }) =>
      configurationSupport.length > 0 && organiseChannelBy !== '' && organizeTrackBy !== '',
  },
  INTEGRATION: {
    Form: IntegrationSettingsStep,
    isComplete: ({ howDoYouMakeBuilds, scms }) => howDoYouMakeBuilds !== '' && scms !== '',
  },
}
