/** Works out the channels and tracks of a game from the wizard's answers. */
import type { Configuration, SetupGameFormState } from './setup-form.ts'

export interface PlannedTrack {
  trackName: string
  /** The platform's id, such as "ps5". */
  platform: string
  configuration: Configuration
}

export interface PlannedChannel {
  channelName: string
  track: readonly PlannedTrack[]
  /** Only for a channel that stands for a platform. */
  platform?: string
}

type Answers = Pick<
  SetupGameFormState,
  'platformList' | 'configurationSupport' | 'organiseChannelBy' | 'organizeTrackBy'
>

function planChannels(answers: Answers, nameOf: (platform: string) => string): PlannedChannel[] {
  const platforms = answers.platformList.map(({ value }) => value)
  const configurations = answers.configurationSupport.map(({ value }) => value)
  switch (`${answers.organiseChannelBy} ${answers.organizeTrackBy}`) {
    case 'BY_PLATFORM BY_CONFIGURATION':
      return platforms.map((platform) => ({
        channelName: nameOf(platform),
        platform,
        track: configurations.map((configuration) => ({ trackName: configuration, platform, configuration })),
      }))
    case 'BY_CONFIGURATION BY_PLATFORM':
      return configurations.map((configuration) => ({
        channelName: configuration,
        track: platforms.map((platform) => ({ trackName: nameOf(platform), platform, configuration })),
      }))
    default:
      return []
  }
}

export const generateChannelAndTrackInfo = (answers: Answers, nameOf: (platform: string) => string) => ({
  channelAndTrackInfo: planChannels(answers, nameOf),
})
