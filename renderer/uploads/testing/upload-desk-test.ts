/** Starts a hub and a folder with a game to upload, and opens pages of that hub that can end at any request. */
import { expect, onTestFinished, vi } from 'vitest'

import type { Clock } from '../../../shared/core/clock.ts'
import { anything } from '../../../shared/core/codec.ts'
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import { readAll } from '../../../studio/content/content.ts'
import type { BuildOptions } from '../../../studio/world/builders.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { makeGameFolder } from '../../../test/harness/game-folder.ts'
import { unsafeConsumeAppVars } from '../../foundation/bridge/app-vars.ts'
import { AppStateSessionHelper, keptByMember } from '../../foundation/state/state.ts'
import { startMainProcess } from '../../foundation/testing/main-process.ts'
import { makeMortalFetch, never } from '../../foundation/testing/mortal-fetch.ts'
import type { PageEnd } from '../../foundation/testing/mortal-fetch.ts'
import { makeUploadDesk } from '../engine/upload-desk.ts'
import type { UploadFailure, UploadInput } from '../engine/upload-records.ts'
import type { UploadTask } from '../engine/upload-task.ts'

export const FILES = {
  'Comet.exe': 'the game',
  'Content/Level1.pak': 'a level',
  'Content/Level2.pak': 'another',
}

export const patience = { timeout: 30_000, interval: 10 }

/** `speed` makes the waits of the uploads that many times shorter. */
export async function startUploads({ speed = 50 } = {}) {
  const { folder: gameArchivePath, tool, sign, giveSign, remove } = await makeGameFolder(FILES)
  onTestFinished(remove)
  // The tool uploads plain builds on Windows and macOS only.
  const main = await startMainProcess({ platform: 'darwin', libsDir: tool.libsDir })
  const { studio } = main
  const ada = studio.world.member('Ada Brandt', 'developer')
  await AppStateSessionHelper.setSession(main.makeSession(ada))

  const comet = studio.world.game('Comet')
  const channel = comet.channel('Nightly')
  const windows = studio.world.platforms.find(({ name }) => name === 'windows')!
  const failures: UploadFailure[] = []
  const tasks: UploadTask[] = []
  const hurried = hurriedClock(speed)
  /** The length of each wait of the uploads that has ended. */
  const waits: number[] = []
  const clock: Clock = {
    ...hurried,
    after: (ms, run) => hurried.after(ms, () => (waits.push(ms), run())),
  }
  onTestFinished(async () => {
    for (const task of tasks) task.cancel()
    await Promise.all(tasks.map(({ ended }) => ended))
  })

  /** Makes the uploads of one page. Opening another page simulates a reload. */
  function openPage(end?: PageEnd) {
    const cards = new Map<string, unknown>()
    const mortal = end && makeMortalFetch(end)
    const desk = makeUploadDesk({
      apiAsyncParam: {
        urls: intoAPIParamURLs(unsafeConsumeAppVars()),
        getSessionFn: AppStateSessionHelper.safeGetSession,
        getForUnauthorized: () => ({ urls: intoAPIParamURLs(unsafeConsumeAppVars()) }),
        getAbortControllerSignal: () => undefined,
        fetch: mortal?.send,
      },
      userId: ada.userId,
      clock,
      show(trackId, task) {
        cards.set(trackId, task)
        if (!end) tasks.push(task)
      },
      hide: (trackId) => void cards.delete(trackId),
      onTrackChange() {},
      onFailure: (failure) => void failures.push(failure),
    })
    return { ...desk, cards, hasEnded: mortal?.hasEnded ?? never }
  }
  const input = (change: Partial<UploadInput> = {}): UploadInput => ({
    namespace: ada.namespace,
    gameId: comet.id,
    gameArchivePath,
    entryPointPath: 'Comet.exe',
    platform: windows,
    uploadBackendType: 'smartbuild',
    channelDirective: { type: 'new', name: 'Desktop', channelId: channel.id },
    versionString: ' 2.0 ',
    buildNameString: '',
    ...change,
  })
  /** Resolves once no upload is left to be taken back. */
  const noneIsKept = () =>
    vi.waitFor(
      async () =>
        expect((await keptByMember('running-uploads', anything).load(ada.userId)) ?? []).toEqual([]),
      patience,
    )
  const track = (name: string) => studio.world.tracks.find((row) => row.name === name)
  return {
    ...main,
    noneIsKept,
    tool,
    sign,
    giveSign,
    openPage,
    input,
    failures,
    waits,
    channel,
    comet,
    build: (options: BuildOptions) => comet.build({ platform: 'windows', ...options }),
    versions: () => studio.world.versions.map((version) => version.version_string),
    track,
    /** The files of the build that the track delivers. */
    delivered(name: string) {
      const id = track(name)?.builds[0]?.build_id ?? ''
      const files = studio.world.contents.get(id)?.files ?? []
      return Object.fromEntries(files.map((file) => [file.path, readAll(file.content).toString()]))
    },
  }
}
