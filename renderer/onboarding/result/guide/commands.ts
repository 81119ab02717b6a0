/** The commands that upload a studio's first build to its new tracks. */
import { platformHelper } from '../../../foundation/platforms/platforms.ts'
import type { CreatedChannel } from '../../creation/make-game.ts'
import { generateBuildNameConvention, sampleVersionBySCMS } from '../../plan/build-names.ts'
import type { Configuration, Part, SetupGameFormState } from '../../plan/setup-form.ts'

export interface Word {
  text: string
  /** "gap": a part in angle brackets, which members replace. */
  is: 'option' | 'value' | 'gap'
}

const TOOL = String.raw`.\nimbrelcli.exe`

const asOption = (text: string): Word => ({ text, is: text.startsWith('<') ? 'gap' : 'option' })

/** Splits a command into words. A value stays one word, even if it is empty or contains spaces. */
function command(texts: TemplateStringsArray, ...values: string[]): Word[] {
  const words = texts.flatMap((text, at) => {
    const value: Word | undefined = at < values.length ? { text: values[at]!, is: 'value' } : undefined
    // Drops the spaces beside a value, which only separate words.
    const options = text.split(' ').slice(at === 0 ? 0 : 1, value ? -1 : undefined)
    return [...options.map(asOption), ...(value ? [value] : [])]
  })
  return [asOption(TOOL), ...words]
}

export const textOfCommand = (line: readonly Word[]): string => line.map(({ text }) => text).join(' ')

export interface Guided {
  namespace: string
  /** Empty when none was made. */
  apiKey: string
  scms: SetupGameFormState['scms']
  /** The parts of a build's name, as the member has arranged them. */
  buildNameConvention: readonly Part[]
  channelTracklist: readonly CreatedChannel[]
  isChannelGroupByPlatform: boolean
}

export const versionLine = ({ scms, namespace, apiKey }: Guided): Word[] =>
  command`version add --name ${sampleVersionBySCMS(scms) ?? ''} --namespace ${namespace} --apikey ${apiKey} --game-engine <your_game_engine_path> --game-project <your_game_project_path> `

interface BuildOfGame {
  platform: string
  /** Undefined if the names of builds do not contain it. */
  configuration?: Configuration | undefined
}

const isNamed =
  (wanted: string) =>
  ({ name }: { name: string }) =>
    name.toLowerCase() === wanted.toLowerCase()

/** Without a configuration, takes the first channel or track. */
function findTrackId(guided: Guided, { platform, configuration }: BuildOfGame): string {
  const { channelTracklist: channels, isChannelGroupByPlatform } = guided
  const platformName = platformHelper.getPlatformName(platform)
  const [channelName, trackName] = isChannelGroupByPlatform
    ? [platformName, configuration]
    : [configuration, platformName]
  const entry = channelName ? channels.find(({ channel }) => isNamed(channelName)(channel)) : channels[0]
  const track = trackName ? entry?.tracks.find(isNamed(trackName)) : entry?.tracks[0]
  return track?.id ?? ''
}

export function buildLines(guided: Guided, build: BuildOfGame) {
  const { namespace, apiKey, buildNameConvention } = guided
  const name = generateBuildNameConvention({ buildNameConvention, ...build })
  return {
    register: command`build register --platform-name ${build.platform} --platform-arch x64 --namespace ${namespace} --apikey ${apiKey}`,
    rename: command`build add-metadata --key --build-name ${name} --namespace ${namespace} --apikey ${apiKey}`,
    upload: command`build upload-binaries --entry-point <game_executable_name> --game-archive <game_archive_path> --namespace ${namespace} --apikey ${apiKey} --game-engine <your_game_engine_path> --game-project <your_game_project_path> `,
    assign: command`track update-head --track-id ${findTrackId(guided, build)} --build-id <build_id> --version-id <version_id> --namespace ${namespace} --apikey ${apiKey}`,
  }
}
