/** What is written down before a usage gets a build: which one it is, who wants it, and where it comes. */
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
const stillBusy = () => refuse('The last update has not ended yet')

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

/** The copy that this machine has of a build, or is getting. Whoever wants the build shares it, and needs no folder. */
export async function checkDestinationBuildAvailable({ to }: BuildOrder): Promise<BuildBinding | null> {
  const copy = await findCopy(to.build)
  return copy && !copy.removal ? copy.binding : null
}

/** Gives the usage the build that it wants, if this machine has it or is getting it. */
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
  // The maker's tool does not notice that a drive is away.
  if (
    canBePlayed(state) &&
    (await downloadInstallationDirectoriesProxy.findFolder(await folderOf(controlId))) !== 'there'
  )
    return false
  // Of a build that was being removed, nobody knows how much is left.
  const users = await controlReferenceProxy.getByControlId(controlId)
  return state !== 'cut off' || users.every((user) => user.controlId === controlId)
}

/** Writes down what comes, before the installer hears of it. */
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
  // The binding comes first: a card whose reference has none shows an empty place.
  await controlBindingProxy.add({ controlId, criteria })
  const reference = await pointTo(usageOf(job.action), controlId)
  if (reference) return { is: 'noted', appDirectory, referenceId: reference.id }
  await controlBindingProxy.remove(controlId)
  return stillBusy()
}

/** Of all builds that are here or on their way: two in one folder would delete each other's files. */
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
