/** Saves presets on this machine. Their names are unique regardless of case, even across platforms. */
import { isLeft } from '../../shared/core/result.ts'
import type { LaunchArgumentLabelPair } from '../../shared/installers/launch-argument.ts'
import { launchArgumentProxy } from '../foundation/proxies/proxies.ts'

const isSameName = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase()

interface PresetToSave {
  gameId: string
  preset: LaunchArgumentLabelPair
  /** The current name of the preset that is edited. */
  instead?: string | undefined
}

/** Returns false and changes nothing if the name is taken. */
export async function savePresetOfMachine({ gameId, preset, instead }: PresetToSave): Promise<boolean> {
  const known = await launchArgumentProxy.getLaunchArgumentListByGameId(gameId)
  const isTaken = known.some(({ label }) => isSameName(label, preset.label) && label !== instead)
  if (isTaken) return false
  const add = (entry: LaunchArgumentLabelPair) =>
    launchArgumentProxy.addNewLaunchArgument({ gameId, ...entry })
  const remove = (label: string) => launchArgumentProxy.removeLaunchArgument({ gameId, label })

  // The store refuses to add a name that exists, so a preset that keeps its name is removed first.
  const before = known.find(({ label }) => label === preset.label)
  if (before) await remove(before.label)
  if (isLeft(await add(preset))) {
    if (before) await add(before)
    return false
  }
  if (instead !== undefined && instead !== preset.label) await remove(instead)
  return true
}
