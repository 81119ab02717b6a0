/** The answers that a member gave in the game setup wizard. */
import { boolean, list, literal, nameOf, nullable, record, text, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** In the order in which the wizard shows them. */
export const SetupGameWizardStep = Enum('GAME', 'BUILD', 'CHANNEL', 'INTEGRATION')
export const BuildsMachine = Enum('LOCAL', 'LOCAL_NETWORK', 'CLOUD')
export const SourceControlMgmSoftware = Enum('PERFORCE', 'GIT', 'TEAMCITY', 'SVN')
export const BuildNameFormat = Enum('VERSION', 'PLATFORM', 'CONFIGURATION', 'DATE')
export const ConfigurationSupport = Enum('DEBUG', 'DEVELOPMENT', 'RELEASE', 'RETAIL')
export const OrganizeChannels = Enum('BY_PLATFORM', 'BY_CONFIGURATION')
export const OrganizeTracks = Enum('BY_CONFIGURATION', 'BY_PLATFORM')

/** An empty string means that nothing has been chosen yet. */
const choiceOf = <T extends string>(names: Readonly<Record<T, T>>) => union(nameOf(names), literal(''))

const newSetupFields = {
  setup: record({
    game: record({ name: text, target_platforms: list(text) }),
    /** Values of `BuildNameFormat`. */
    build: record({ name_format: list(text) }),
    channel: record({
      organize_channels_by: choiceOf(OrganizeChannels),
      organize_tracks_by: choiceOf(OrganizeTracks),
      supported_configurations: list(choiceOf(ConfigurationSupport)),
    }),
    integration: record({
      build_method: choiceOf(BuildsMachine),
      scm_software: choiceOf(SourceControlMgmSoftware),
    }),
  }),
  in_progress: boolean,
  /** The last step that the member reached. */
  state: union(nameOf(SetupGameWizardStep), literal('COMPLETED'), literal('')),
}

export const NewGameSetupCodec = record(newSetupFields, 'NewGameSetup')
export type NewGameSetup = TypeOf<typeof NewGameSetupCodec>

export const GameSetupCodec = record(
  {
    ...newSetupFields,
    created_at: text,
    created_by: nullable(text),
    deleted_at: nullable(text),
    id: text,
    updated_at: text,
  },
  'GameSetup',
)
export type GameSetup = TypeOf<typeof GameSetupCodec>

export const GameSetupsResponseCodec = ResponseBodyWithPagination(list(GameSetupCodec))
