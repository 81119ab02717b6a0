/** A member who wants something of the hub and does not give up, whatever comes between. */
import { fetchBuildInfoManifest, fetchDiff } from '../../../shared/api/build-info/operations.ts'
import { DiffCacheCodec } from '../../../shared/api/build-info/records.ts'
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { DownloadManagerChannels as Downloads } from '../../../shared/installers/download-manager-channels.ts'
import { deducePossibleActions } from '../../../shared/installers/download-rules.ts'
import type { DownloadManagerAction } from '../../../shared/installers/download-rules.ts'
import type { DownloadState } from '../../../shared/installers/download-state.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { diffCachesOf } from '../../../studio/services/build-info.ts'
import type { SampleBuild, Studio } from '../../../studio/studio.ts'
import { HubDied, startKillableHub } from '../../harness/killable-hub/killable-hub.ts'
import type { KillableHub, KillableHubOptions } from '../../harness/killable-hub/killable-hub.ts'
import type { GameFolder } from './game-folder.ts'
import type { Troubles } from './troubles.ts'

export interface MemberOptions {
  studio: Studio
  troubles: Troubles
  hubOptions: KillableHubOptions
  /**
   * In real milliseconds. It limits each pursuit as a whole, and also each single wait for the hub
   * to become idle.
   */
  patienceMs: number
  /** Whether the studio has a blocks cache in the local network. */
  hasBlocksCache: boolean
  tell(event: string): void
}

/**
 * The actions are deduced from the whole state tree, of which only the build's own part is kept.
 */
interface Look {
  own: DownloadState
  actions: DownloadManagerAction[]
}

const POLL_MS = 10

export type Member = ReturnType<typeof makeMember>

/**
 * All methods share one hub, which is started on first use and replaced when it has ended. Most of
 * them describe a goal to pursue(), which runs it again with a new hub after a death. A goal must
 * therefore work out from the hub's answers how far things have come, and not rely on what an
 * earlier round did.
 */
export function makeMember({
  studio,
  troubles,
  hubOptions,
  patienceMs,
  hasBlocksCache,
  tell,
}: MemberOptions) {
  const { namespace } = studio.world
  // A dead hub stays here until the next one is opened, because the way it ended decides what
  // happens then.
  let hub: KillableHub | null = null
  let opening: Promise<KillableHub> | null = null

  async function openHub(folder: GameFolder): Promise<KillableHub> {
    if (hub?.isAlive()) return hub
    // Two pursuits can run at once, and both may find the hub dead. The second one waits for the
    // start that the first one began, so there are never two hubs on the same files. The promise
    // is cleared after a failure too, so that a later round can try again.
    opening ??= openNewHub(folder).finally(() => (opening = null))
    return opening
  }

  async function openNewHub(folder: GameFolder): Promise<KillableHub> {
    // Waits until the old process is gone. Before the first hub there is nothing to wait for, and
    // end is undefined.
    const end = await hub?.ended
    // Only a kill or an exit with 0 is expected. Any other end is thrown as a plain error, which
    // pursue() does not retry, so a crash fails the run.
    if (hub && end !== 'SIGKILL' && end !== 0) throw new Error(`The hub ended by itself with ${end}`)
    if (end === 'SIGKILL') await troubles.afterDeath(folder)
    // If the start fails, the next round must not deal with the same death a second time.
    hub = null
    hub = await startKillableHub({ ...hubOptions, death: troubles.planDeath() })
    const { page } = hub
    await page.ask(Downloads.setLocalBlocksCache, hasBlocksCache ? [studio.blocksCacheUrl] : [])
    return hub
  }

  async function signIn({ page }: KillableHub): Promise<void> {
    if (await page.ask(SessionManagerChannels.safeGetSession, null)) return
    await page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn())!)
  }

  /** Goes on until the goal says that it is reached, with a new hub whenever one has died. */
  async function pursue(
    what: string,
    folder: GameFolder,
    goal: (hub: KillableHub) => Promise<boolean>,
  ): Promise<void> {
    tell(what)
    // The limit covers all rounds together, including the starts of new hubs.
    const giveUpAt = Date.now() + patienceMs
    for (;;) {
      try {
        if (await goal(await openHub(folder))) return
      } catch (thrown) {
        // Only the death of the hub leads to another round. A refusal or a broken expectation ends
        // the pursuit at once.
        if (!(thrown instanceof HubDied)) throw thrown
        tell('a new hub')
      }
      // A goal that returns false simply runs again, until the time is up.
      if (Date.now() > giveUpAt) throw new Error(`In vain: ${what}`)
    }
  }

  /** What the page shows once nothing is being done to the build. */
  async function look(current: KillableHub, { controlId }: GameFolder): Promise<Look> {
    const giveUpAt = Date.now() + patienceMs
    for (;;) {
      // Signs in on each round, but sets a session only if the hub has none.
      await signIn(current)
      const tree = await current.page.ask(Downloads.getDownloadStateTree, controlId)
      const { own } = tree
      const isBusy = own.preparing || own.installing || own.verifying || own.uninstalling || own.isRunning
      // Actions are deduced only from an idle state, so the caller never acts on one that is about
      // to change.
      if (!isBusy) return { own, actions: deducePossibleActions(tree) }
      if (Date.now() > giveUpAt) throw new Error(`It does not come to an end: ${JSON.stringify(own)}`)
      await sleep(POLL_MS)
    }
  }

  // Does the work while the network and the hub are disturbed. The result of the work is dropped,
  // even if it is a refusal, because the caller judges by the state that it finds afterwards.
  async function amidTroubles(current: KillableHub, folder: GameFolder, work: () => Promise<unknown>) {
    troubles.disturbNetwork()
    const endTrouble = troubles.interrupt(current, folder)
    try {
      await work()
      // The troubles should last until the hub is idle again, not only until it has answered.
      await look(current, folder)
    } finally {
      // Also needed when the hub has died, or the trouble would reach into the next round.
      endTrouble()
    }
  }

  async function contentOf({ content }: SampleBuild) {
    const { gameId: appId, displayVersion: version, infoId: buildId } = content
    const apiParam = studio.apiParam()
    const manifest = orFail(await fetchBuildInfoManifest({ apiParam, namespace, appId, version }))
    // This buildId is the infoId, the same value with which getBuild recognises the wanted build.
    return { manifest, runtimeDependencies: { namespace, buildId } }
  }

  return {
    /** Installs, resumes, repairs or updates, as the hub offers it. Gives up after so many attempts. */
    async getBuild(
      folder: GameFolder,
      build: SampleBuild,
      installMode: InstallMode,
      patience = Infinity,
    ): Promise<void> {
      // Patience counts the attempts that come to an end. An attempt cut short by the death of the
      // hub does not reach the decrement. With a patience of 1, the first finished attempt is
      // enough, provided that the hub knows the build by then. Infinity minus one is still
      // Infinity, so by default only the installed build ends the pursuit.
      const { controlId, appDirectory } = folder
      const content = await contentOf(build)
      await pursue(`getting ${build.row.build_name}`, folder, async (current) => {
        const { own, actions } = await look(current, folder)
        const summary = own.progressShortSummary
        // An installed build with another id is not enough: it is the older one, which still needs
        // the update.
        if (summary?.status === 'installed' && summary.buildId === build.content.infoId) return true
        const { page } = current
        const steps: Partial<Record<DownloadManagerAction, () => Promise<Result<unknown, unknown>>>> = {
          install: () => page.ask(Downloads.install, { controlId, appDirectory, ...content }),
          // Resumes the build that was begun, which may be another than the wanted one. A later
          // round then finds it installed and updates it.
          resumeInstall: () =>
            page.ask(Downloads.resumeInstallation, {
              controlId,
              runtimeDependencies: { namespace, buildId: summary!.buildId },
            }),
          repair: () => page.ask(Downloads.repair, { controlId, ...content }),
          update: () => page.ask(Downloads.update, { controlId, installMode, ...content }),
        }
        // The order of the hub's actions decides, not the order of the steps. Actions without a
        // step here are passed over, so ["removeControl", "update"] leads to an update.
        const action = actions.find((name) => steps[name])
        if (!action) throw new Error(`The build is lost: ${JSON.stringify({ own, actions })}`)
        tell(action)
        const endDiskTrouble = troubles.disturbDisk(current, folder)
        try {
          await amidTroubles(current, folder, steps[action]!)
        } finally {
          endDiskTrouble()
        }
        // Before the hub knows the build, there is nothing that it could remove.
        return --patience <= 0 && (await look(current, folder)).own.control !== null
      })
    },

    async verify(folder: GameFolder, build: SampleBuild): Promise<'installed' | 'broken'> {
      const { controlId } = folder
      const { manifest } = await contentOf(build)
      let status = ''
      await pursue('verifying', folder, async (current) => {
        // Lets earlier work come to an end first, so that the status read below belongs to this
        // verification.
        await look(current, folder)
        await amidTroubles(current, folder, () => current.page.ask(Downloads.verify, { controlId, manifest }))
        // A build without a summary gives "lost". The cast below does not check this, but callers
        // compare with the one status they expect and report any other.
        status = (await look(current, folder)).own.progressShortSummary?.status ?? 'lost'
        return true
      })
      return status as 'installed' | 'broken'
    },

    async play(folder: GameFolder, build: SampleBuild, report: string): Promise<void> {
      const play = {
        controlId: folder.controlId,
        entryPoint: build.content.entryPoint,
        envVars: { PATH: process.env['PATH'] ?? '' },
        launchArguments: [`--report=${report}`],
      }
      await pursue('playing', folder, async (current) => {
        // A refused start is an error and is not tried again.
        orFail(await current.page.ask(Downloads.execute, play))
        // A running game counts as busy, so this waits until it has ended. Only then does the
        // caller read the report.
        await look(current, folder)
        return true
      })
    },

    async moveFolder(folder: GameFolder, name: string): Promise<void> {
      const { controlId } = folder
      await pursue('moving the folder', folder, async (current) => {
        const { page } = current
        const control = await page.ask(Downloads.getControl, controlId)
        // The hub may have died after the move but before its answer. The next round then finds
        // the new path and is done, instead of moving the folder again.
        if (control?.appDirectory === name) return true
        if (control?.appDirectory !== folder.appDirectory) throw new Error('The build is lost')
        const endTrouble = troubles.interrupt(current, folder)
        await page.ask(Downloads.renameFolder, { controlId, name }).finally(endTrouble)
        // The answer alone is not trusted: another round has to see the new path in the record.
        return false
      })
      // Changed only now, because the rounds above recognise an unmoved build by its old path.
      folder.appDirectory = name
    },

    async uninstall(folder: GameFolder): Promise<void> {
      const { controlId } = folder
      await pursue('uninstalling', folder, async (current) => {
        const { own, actions } = await look(current, folder)
        // The goal is reached once the hub has no record of the build, whichever round removed it.
        if (!own.control) return true
        const { page } = current
        // The page forgets builds that have lost their records.
        if (actions.includes('removeControl')) await page.ask(Downloads.removeControl, controlId)
        else await amidTroubles(current, folder, () => page.ask(Downloads.uninstall, { controlId }))
        return false
      })
    },

    /** The differences that the studio computes ahead for those who have the older build. */
    async diffBetween(before: SampleBuild, after: SampleBuild): Promise<InstallMode> {
      // The pair has to be registered before the request below, which asks for the diff between
      // the same two ids.
      diffCachesOf(studio.world).add(`${before.id}/${after.id}`)
      const request = { sourceBuildId: before.id, destinationBuildId: after.id }
      const diff = orFail(await fetchDiff({ apiParam: studio.apiParam(), namespace, ...request }))
      if (!DiffCacheCodec.is(diff)) throw new Error('The studio is still computing')
      return { t: 'WITHDIFFCACHE', diff }
    },

    async leave(): Promise<void> {
      await hub?.quit()
    },
  }
}

/**
 * The error is not a HubDied, so a refusal inside a pursuit ends it.
 */
function orFail<Value>(result: Result<unknown, Value>): Value {
  if (isLeft(result)) throw new Error(`Refused: ${JSON.stringify(result.left)}`)
  return result.right
}
