import { t } from '../../texts/texts.ts'
import { transformPlatformName } from '../vocabulary/constants.ts'
import { isEditorPlatform, PLATFORM } from './platform-ids.ts'

const nameOfEditor = () => t('platform.editor', { defaultValue: 'Editor' })

const names = new Map<string, () => string>([
  [PLATFORM.windowsServer, () => t('platform.windowsServer', { defaultValue: 'Windows server' })],
  [PLATFORM.linuxServer, () => t('platform.linuxServer', { defaultValue: 'Linux server' })],
  [PLATFORM.ue5, () => t('platform.windowsEditor', { defaultValue: 'Windows Editor' })],
  [PLATFORM.windows, () => t('platform.windows', { defaultValue: 'Windows' })],
  [PLATFORM.xsx, () => t('platform.xsx', { defaultValue: 'Xbox Series X' })],
  [PLATFORM.xboxOneGdk, () => t('platform.xboxOneGdk', { defaultValue: 'Xbox One (GDK)' })],
  [PLATFORM.xboxX, () => t('platform.xbox', { defaultValue: 'Xbox' })],
  [PLATFORM.linux, () => t('platform.linux', { defaultValue: 'Linux' })],
  [PLATFORM.ps5, () => t('platform.ps5', { defaultValue: 'PlayStation 5' })],
  [PLATFORM.ps4, () => t('platform.ps4', { defaultValue: 'PlayStation 4' })],
  [PLATFORM.unknown, () => t('platform.unknown', { defaultValue: 'Unknown Build' })],
  [PLATFORM.android, () => t('platform.android', { defaultValue: 'Android' })],
  [PLATFORM.nintendoSwitch, () => t('platform.nintendoSwitch', { defaultValue: 'Nintendo Switch' })],
  [PLATFORM.macOS, () => t('platform.macOS', { defaultValue: 'MacOS' })],
  [PLATFORM.iOS, () => t('platform.iOS', { defaultValue: 'iOS' })],
])

/** A platform without a name of its own shows its id. */
function getPlatformName(platform: string): string {
  const name = names.get(platform) ?? (isEditorPlatform(platform) ? nameOfEditor : undefined)
  return name?.() ?? platform
}

const platformHelper = { getPlatformName, isEditorPlatform }

export const usePlatformHelper = () => platformHelper

/** Names the architecture where builds of one platform come in several. */
export function getPlatformLabel(platform: string, architecture: string): string {
  const hasSeveral = platform === PLATFORM.android || platform === PLATFORM.macOS
  return hasSeveral ? `${platform} (${architecture})` : platform
}

interface NamedPlatform {
  name: string
  architecture: string
}

/** What members read: "Android (arm64)". */
export const describePlatform = ({ name, architecture }: NamedPlatform): string =>
  getPlatformLabel(name, architecture).replace(name, transformPlatformName(name))

/** The same for a list, by the ids of its platforms. Those of one name are told apart by their architecture. */
export function labelPlatforms(
  platforms: readonly (NamedPlatform & { id: number })[],
): ReadonlyMap<number, string> {
  const ofLabel = Map.groupBy(platforms, describePlatform)
  return new Map(
    platforms.map((platform) => {
      const label = describePlatform(platform)
      const isAlone = ofLabel.get(label)?.length === 1
      return [platform.id, isAlone ? label : `${label} (${platform.architecture})`]
    }),
  )
}
