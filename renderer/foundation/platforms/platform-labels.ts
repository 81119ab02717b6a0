/*
 * Turns platform ids into names and labels. Single names come from a table of translated texts,
 * with fallbacks for ids that it lacks. Labels for lists are built in steps: the id gets its
 * architecture where needed, the id is replaced by a display name, and labels that still coincide
 * are told apart by architecture.
 */
import { t } from '../../texts/texts.ts'
import { transformPlatformName } from '../vocabulary/constants.ts'
import { isEditorPlatform, PLATFORM } from './platform-ids.ts'

const nameOfEditor = () => t('platform.editor')

/**
 * The values are functions, so each text is looked up when a name is requested and not once when
 * the module loads.
 */
const names = new Map<string, () => string>([
  [PLATFORM.windowsServer, () => t('platform.windowsServer')],
  [PLATFORM.linuxServer, () => t('platform.linuxServer')],
  [PLATFORM.ue5, () => t('platform.windowsEditor')],
  [PLATFORM.windows, () => t('platform.windows')],
  [PLATFORM.xsx, () => t('platform.xsx')],
  [PLATFORM.xboxOneGdk, () => t('platform.xboxOneGdk')],
  [PLATFORM.xboxX, () => t('platform.xbox')],
  [PLATFORM.linux, () => t('platform.linux')],
  [PLATFORM.ps5, () => t('platform.ps5')],
  [PLATFORM.ps4, () => t('platform.ps4')],
  [PLATFORM.unknown, () => t('platform.unknown')],
  [PLATFORM.android, () => t('platform.android')],
  [PLATFORM.nintendoSwitch, () => t('platform.nintendoSwitch')],
  [PLATFORM.macOS, () => t('platform.macOS')],
  [PLATFORM.iOS, () => t('platform.iOS')],
])

/** Unknown platforms are shown by their id. */
function getPlatformName(platform: string): string {
  // The table goes first: "windows-editor-ue5" also contains "editor" but keeps its own name. The
  // general editor name serves only ids without an entry.
  const name = names.get(platform) ?? (isEditorPlatform(platform) ? nameOfEditor : undefined)
  return name?.() ?? platform
}

export const platformHelper = { getPlatformName, isEditorPlatform }

/**
 * Returns the same object on every render, so it can be a hook dependency without causing effects
 * to run again.
 */
export const usePlatformHelper = () => platformHelper

/** Adds the architecture for platforms that have builds for several. */
export function getPlatformLabel(platform: string, architecture: string): string {
  const hasSeveral = platform === PLATFORM.android || platform === PLATFORM.macOS
  return hasSeveral ? `${platform} (${architecture})` : platform
}

/**
 * `name` holds a platform id such as "android", because `getPlatformLabel` compares it with the
 * ids in `PLATFORM`.
 */
interface NamedPlatform {
  name: string
  architecture: string
}

/** The label that members see: "Android (arm64)". */
export const describePlatform = ({ name, architecture }: NamedPlatform): string =>
  getPlatformLabel(name, architecture).replace(name, transformPlatformName(name))

/** Labels by platform id. Platforms with the same label get their architecture added. */
export function labelPlatforms(
  platforms: readonly (NamedPlatform & { id: number })[],
): ReadonlyMap<number, string> {
  // Grouping needs the whole list first, since a label can be judged unique only against all the
  // others.
  const ofLabel = Map.groupBy(platforms, describePlatform)
  return new Map(
    platforms.map((platform) => {
      const label = describePlatform(platform)
      // If "windows" occurs with x64 and arm64, both get the same label at first, so the group has
      // two members and each label gains its architecture in brackets. A lone "windows" stays as
      // it is.
      const isAlone = ofLabel.get(label)?.length === 1
      return [platform.id, isAlone ? label : `${label} (${platform.architecture})`]
    }),
  )
}
