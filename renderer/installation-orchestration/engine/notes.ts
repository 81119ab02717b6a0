/** Records which build is about to be installed, for what, and in which folder, before the installer starts. */
import type { Build } from '../../../shared/api/builds/records.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import {
  controlBindingProxy,
  controlReferenceProxy,
  downloadInstallationDirectoriesProxy,
  downloadManagerProxy,
  smartBuildControlBindingProxy,
} from '../../foundation/proxies/proxies.ts'
import { canBePlayed } from '../installed/build-state.ts'
import type { BuildState } from '../installed/build-state.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { usageOf } from './build-job.ts'
import type { BuildJob, BuildOrder } from './build-job.ts'
import { chooseInstallFolder } from './install-folder.ts'
import { askBuildState, folderOf } from './installers.ts'
import { listComingFolders, recall, remember } from './memory.ts'
import type { InstallerOrder } from './orders.ts'
import { pointTo } from './references.ts'

export interface TakenBuild {
  binding: BuildBinding
  reference: ControlReference
}

interface Refused {
  is: 'refused'
  reason: string
}
const refuse = (reason: string): Refused => ({ is: 'refused', reason })
const stillBusy = () => refuse('The last update is not complete yet')

export type Found =
  | ({ is: 'there' } & TakenBuild)
  | { is: 'going'; removal: Promise<unknown> }
  | Refused
  | { is: 'not there' }

type WantedBuild = Pick<Build, 'id' | 'game_version_id'>

interface Copy {
  binding: BuildBinding
  removal: Promise<unknown> | null
}

async function findCopy({ id, game_version_id: versionId }: WantedBuild): Promise<Copy | null> {
  for (const binding of (await controlBindingProxy.getAll()) as BuildBinding[]) {
    const { controlId, criteria } = binding
    if (criteria.buildId !== id || criteria.gameVersionId !== versionId) continue
    const { removal } = recall(controlId)
    if (removal || (await isThere(controlId))) return { binding, removal }
  }
  return null
}

/**
 * Finds the copy of a build that is installed on this machine or being downloaded. It can be shared, so no folder has
 * to be chosen.
 */
export async function checkDestinationBuildAvailable({ to }: BuildOrder): Promise<BuildBinding | null> {
  const copy = await findCopy(to.build)
  return copy && !copy.removal ? copy.binding : null
}

/** Lets the track or single build use the copy on this machine, if there is one. */
export async function takeInstalled({ action }: BuildJob): Promise<Found> {
  const copy = await findCopy(action.to.build)
  if (!copy) return { is: 'not there' }
  const { binding, removal } = copy
  if (removal) return { is: 'going', removal }
  const reference = await pointTo(usageOf(action), binding.controlId)
  return reference ? { is: 'there', binding, reference } : stillBusy()
}

const NOT_THERE: ReadonlySet<BuildState> = new Set(['absent', 'away', 'removing', 'half removed'])

async function isThere(controlId: string): Promise<boolean> {
  const state = await askBuildState(controlId)
  if (NOT_THERE.has(state) || recall(controlId).isOutOfReach) return false
  // The maker's tool does not notice when a drive is missing.
  if (
    canBePlayed(state) &&
    (await downloadInstallationDirectoriesProxy.findFolder(await folderOf(controlId))) !== 'there'
  )
    return false
  // If a removal was interrupted, it is unknown how much of the build is left.
  const users = await controlReferenceProxy.getByControlId(controlId)
  return state !== 'cut off' || users.every((user) => user.controlId === controlId)
}

/** Writes the records for a new build before the installer gets it. */
export async function noteComing(
  job: BuildJob,
  { base, target, entryPointLength }: InstallerOrder,
  controlId: string,
): Promise<{ is: 'there' } | Refused | { is: 'noted'; appDirectory: string; referenceId: string }> {
  const { gameInfo, to } = job.action
  const { build } = to
  if ((await takeInstalled(job)).is !== 'not there') return { is: 'there' }
  const taken = await listFolders()
  const appDirectory = chooseInstallFolder({
    installationDir: job.installationDir,
    build,
    entryPointLength,
    isTaken: (folder) => taken.has(folder.toLowerCase()),
  })
  if (!appDirectory) return refuse('The path of its folder would be too long')
  const criteria = {
    gameId: gameInfo.game.id,
    gameVersionId: build.game_version_id,
    target,
    buildId: build.id,
    base,
    installationDate: Date.now(),
    namespace: gameInfo.namespace,
  }
  remember(controlId, { comingTo: appDirectory })
  // The binding comes first, since a card whose reference has no binding is empty.
  await controlBindingProxy.add({ controlId, criteria })
  const reference = await pointTo(usageOf(job.action), controlId)
  if (reference) return { is: 'noted', appDirectory, referenceId: reference.id }
  await controlBindingProxy.remove(controlId)
  return stillBusy()
}

/** The folders of all installed and coming builds. Two builds in one folder would delete each other's files. */
async function listFolders(): Promise<ReadonlySet<string>> {
  const bindings = await controlBindingProxy.getAll()
  const controls = await downloadManagerProxy.getControls(bindings.map(({ controlId }) => controlId))
  const smartBuilds = await smartBuildControlBindingProxy.getAll()
  const folders = [
    ...controls.map((control) => control.appDirectory),
    ...smartBuilds.map((binding) => binding.pathStaging),
    ...listComingFolders(),
  ]
  return new Set(folders.map((folder) => folder.toLowerCase()))
}
