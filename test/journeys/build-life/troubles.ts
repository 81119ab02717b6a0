/** Random interruptions and failures while a member uses the hub. */
import { sleep } from '../../../shared/core/clock.ts'
import { DownloadManagerChannels as Downloads } from '../../../shared/installers/download-manager-channels.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import type { Fault } from '../../../studio/http/faults.ts'
import type { Studio } from '../../../studio/studio.ts'
import type { KillableHub } from '../../harness/killable-hub/killable-hub.ts'
import type { Death } from '../../harness/killable-hub/messages.ts'
import type { Random } from '../../random.ts'
import { loseUnflushedBytes } from './game-folder.ts'
import type { GameFolder } from './game-folder.ts'

type Interruption = (hub: KillableHub, folder: GameFolder) => Promise<unknown>

const INTERRUPTIONS: Record<string, Interruption> = {
  'the hub is killed': (hub) => hub.kill(),
  'the hub is closed': (hub) => hub.quit(),
  'a pause': (hub, { controlId }) => hub.page.ask(Downloads.pauseInstallation, { controlId }),
  'another speed limit': (hub) => hub.page.ask(Downloads.setSpeedLimit, 0),
  'a sign-out': (hub) => hub.page.ask(SessionManagerChannels.clearSession, null),
}

const LONGEST_PEACE_MS = 400
const MOST_CHANGES = [5, 40, 150]
/** The most critical changes: those of waiting blocks, new copies of files and the hub's own records. */
const DELICATE = [
  '--\\w+ write',
  '--\\w+ rm$',
  '--\\w+ rm$',
  '--\\w+ rm$',
  '-\\.bak write',
  '-\\.bak rename$',
  'manifest',
  'datasource',
  'progress',
  'dbcontrol',
  '/games/[^/]+ rename$',
]
const MOST_DELICATE_CHANGES = 5
const DISK_FAILURES = ['ENOSPC', 'EACCES', 'EBUSY', 'EIO']

const REQUESTS = ['GET */storage/*', 'GET */storage/*', 'HEAD */storage/*', 'POST */blocks/urls']
const FAULTS: Record<string, (random: Random) => Fault> = {
  'cut bodies': (random) => ({ cutAfterBytes: random.between(0, 200_000) }),
  'a studio that is down': () => ({ status: 503 }),
  'surplus bytes': (random) => ({ surplusBytes: random.between(1, 100_000) }),
  'wrong bytes': () => ({ corrupt: true }),
  'lost connections': () => ({ drop: true }),
  'long waits': () => ({ delayMs: 5000 }),
  'a slow line': () => ({ bytesPerSecond: 100_000 }),
}

export interface Troubles {
  /** For a hub that is about to start. */
  planDeath(): Death | null
  /** Makes something happen soon. Returns a function that cancels it. */
  interrupt(hub: KillableHub, folder: GameFolder): () => void
  /** Call this when a hub was killed. It may simulate a power failure of the whole machine. */
  afterDeath(folder: GameFolder): Promise<void>
  disturbNetwork(): void
  /** Makes some changes of the build's files fail. Returns a function that ends this. */
  disturbDisk(hub: KillableHub, folder: GameFolder): () => void
}

export interface TroublesOptions {
  random: Random
  studio: Studio
  /** The number of interruptions. After that, every action succeeds. */
  most: number
  tell(event: string): void
}

export function makeTroubles({ random, studio, most, tell }: TroublesOptions): Troubles {
  let left = most
  const comes = (percent: number) => left > 0 && random.chance(percent) && left-- > 0

  return {
    planDeath: () => (comes(20) ? { afterChanges: random.between(0, 60) } : null),
    interrupt(hub, folder) {
      if (!comes(80)) return () => {}
      if (random.chance(60)) {
        const death = random.chance(30)
          ? { afterChanges: random.between(0, random.pick(MOST_CHANGES)) }
          : { afterChanges: random.between(0, MOST_DELICATE_CHANGES), like: random.pick(DELICATE) }
        tell(`the hub dies after ${death.afterChanges} changes ${death.like ?? ''}`)
        hub.planDeath(death)
        return () => hub.planDeath(null)
      }
      const peace = new AbortController()
      const name = random.pick(Object.keys(INTERRUPTIONS))
      void sleep(random.between(0, LONGEST_PEACE_MS), undefined, peace.signal).then(() => {
        if (peace.signal.aborted) return
        tell(name)
        INTERRUPTIONS[name]!(hub, folder).catch(() => {})
      })
      return () => peace.abort()
    },
    async afterDeath(folder) {
      if (!random.chance(30)) return
      tell('it was a power failure')
      await loseUnflushedBytes(folder, random)
    },
    disturbNetwork() {
      if (!random.chance(60)) return
      if (random.chance(20)) {
        tell('expired addresses')
        return studio.storage.expireAddresses()
      }
      const requests = random.pick(REQUESTS)
      const name = random.pick(Object.keys(FAULTS))
      const times = random.between(1, 6)
      tell(`${name} at ${requests}, ${times} times`)
      studio.faults.next(requests, FAULTS[name]!(random), times)
    },
    disturbDisk(hub, { appDirectory }) {
      if (!random.chance(25)) return () => {}
      const refusals = {
        folder: appDirectory,
        changes: random.between(1, 15),
        code: random.pick(DISK_FAILURES),
      }
      tell(`${refusals.code} at ${refusals.changes} changes`)
      hub.refuse(refusals)
      return () => hub.refuse({ ...refusals, changes: 0 })
    },
  }
}
