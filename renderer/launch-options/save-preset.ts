/** Presets of this machine. Their names are unique whatever the case of their letters, also across platforms. */
import { isLeft } from '../../shared/core/result.ts'
import type { LaunchArgumentLabelPair } from '../../shared/installers/launch-argument.ts'
import { launchArgumentProxy } from '../foundation/proxies/proxies.ts'

const isSameName = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase()

interface PresetToSave {
  gameId: string
  preset: LaunchArgumentLabelPair
  /** The name of the preset that this one replaces. */
  instead?: string | undefined
}

/** False when the name is taken. Then everything is as it was. */
export async function savePresetOfMachine({ gameId, preset, instead }: PresetToSave): Promise<boolean> {
  const known = await launchArgumentProxy.getLaunchArgumentListByGameId(gameId)
  const isTaken = known.some(({ label }) => isSameName(label, preset.label) && label !== instead)
  if (isTaken) return false
  const add = (entry: LaunchArgumentLabelPair) =>
    launchArgumentProxy.addNewLaunchArgument({ gameId, ...entry })
  const remove = (label: string) => launchArgumentProxy.removeLaunchArgument({ gameId, label })

  // The store refuses a name that it has, so one that stays has to go first.
  const before = known.find(({ label }) => label === preset.label)
  if (before) await remove(before.label)
  if (isLeft(await add(preset))) {
    if (before) await add(before)
    return false
  }
  if (instead !== undefined && instead !== preset.label) await remove(instead)
  return true
}
