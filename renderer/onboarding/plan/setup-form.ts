/** The answers of the game set-up wizard, and how they are saved for members who continue later. */
import {
  BuildNameFormat,
  BuildsMachine,
  OrganizeChannels,
  OrganizeTracks,
  SetupGameWizardStep,
  SourceControlMgmSoftware,
} from '../../../shared/api/game-setups/records.ts'
import type {
  ConfigurationSupport,
  GameSetup,
  NewGameSetup,
} from '../../../shared/api/game-setups/records.ts'
import { isKeyOfEnum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { platformHelper } from '../../foundation/platforms/platforms.ts'

export type Part = NameOf<typeof BuildNameFormat>
export type Configuration = NameOf<typeof ConfigurationSupport>
export type Step = NameOf<typeof SetupGameWizardStep>

/** One of several choices that can be ticked. Choices are compared by their `value` alone. */
export interface SetupGameOption<Value extends string = string> {
  value: Value
  label: string
  /** The backend's id of the platform. Only set for choices from the studio's list of platforms. */
  platformId?: number
}

/** Lists are in the order in which the member has ticked them. */
export interface SetupGameFormState {
  gameName: string
  platformList: readonly SetupGameOption[]
  /** The wizard does not ask for this. */
  howDoYouMakeBuilds: NewGameSetup['setup']['integration']['build_method']
  scms: NewGameSetup['setup']['integration']['scm_software']
  buildNameFormat: readonly SetupGameOption<Part>[]
  /** The same parts as the member has arranged them. */
  buildNamingConvention: readonly Part[]
  configurationSupport: readonly SetupGameOption<Configuration>[]
  organiseChannelBy: NewGameSetup['setup']['channel']['organize_channels_by']
  organizeTrackBy: NewGameSetup['setup']['channel']['organize_tracks_by']
}

export const setupGameDefaultValues: SetupGameFormState = {
  gameName: '',
  platformList: [],
  howDoYouMakeBuilds: BuildsMachine.LOCAL,
  scms: SourceControlMgmSoftware.GIT,
  buildNameFormat: [],
  buildNamingConvention: [],
  configurationSupport: [],
  organiseChannelBy: OrganizeChannels.BY_PLATFORM,
  organizeTrackBy: OrganizeTracks.BY_CONFIGURATION,
}

export const SetupGameWizardSteps: readonly Step[] = Object.values(SetupGameWizardStep)

const valuesOf = <Value extends string>(options: readonly SetupGameOption<Value>[]): Value[] =>
  options.map(({ value }) => value)

/** Without leading and trailing spaces, which would be invisible in a list of games. */
export const nameOfGame = ({ gameName }: SetupGameFormState): string => gameName.trim()

export const LONGEST_GAME_NAME = 50

interface SetupToSave {
  inProgress?: boolean
  status: Step | 'COMPLETED'
  state: SetupGameFormState
}

export const generateGameSetupInfo = ({ inProgress = true, status, state }: SetupToSave): NewGameSetup => ({
  setup: {
    game: { name: nameOfGame(state), target_platforms: valuesOf(state.platformList) },
    build: { name_format: [...state.buildNamingConvention] },
    channel: {
      supported_configurations: valuesOf(state.configurationSupport),
      organize_channels_by: state.organiseChannelBy,
      organize_tracks_by: state.organizeTrackBy,
    },
    integration: { build_method: state.howDoYouMakeBuilds, scm_software: state.scms },
  },
  in_progress: inProgress,
  state: status,
})

const asOptions = <Value extends string>(values: readonly Value[]): SetupGameOption<Value>[] =>
  values.map((value) => ({ value, label: value }))

/** Returns the answers of a saved set-up. */
export function restoreSetupForm({ setup }: Pick<GameSetup, 'setup'>): SetupGameFormState {
  const { game, build, channel, integration } = setup
  // Another version of the hub, or the web console, may know more parts.
  const parts = build.name_format.filter((part) => isKeyOfEnum(part, BuildNameFormat))
  return {
    gameName: game.name,
    platformList: game.target_platforms.map((value) => ({
      value,
      label: platformHelper.getPlatformName(value),
    })),
    buildNameFormat: asOptions(parts),
    buildNamingConvention: parts,
    configurationSupport: asOptions(channel.supported_configurations.filter((one) => one !== '')),
    organiseChannelBy: channel.organize_channels_by,
    organizeTrackBy: channel.organize_tracks_by,
    // The wizard does not ask for this, so without a default the member could never finish.
    howDoYouMakeBuilds: integration.build_method || setupGameDefaultValues.howDoYouMakeBuilds,
    scms: integration.scm_software,
  }
}
