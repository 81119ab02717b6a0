/**
 * Keeps the cache below the size that the member has set. It is checked once a day, and purged when no other job is
 * running.
 */
import { Cron } from 'croner'

import type { Clock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { PurgeSetting } from '../../../shared/frame/settings.ts'
import type { InitiateMaximumScheduleMessage } from '../../../shared/installers/smart-build-channels.ts'
import { measureFolder } from '../../files/folder-size.ts'
import { managerLog } from '../log.ts'
import type { Job, Jobs } from '../manager/jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from '../manager/state.ts'
import type { ToolRuns } from '../manager/tool-runs.ts'

const NOTICES = {
  running:
    'Starting local cache size optimization for your game(s). This process will temporarily halt other Smart Build processes.',
  queue: 'The local cache cleanup will begin shortly after the previous job is completed.',
}

/**
 * A pattern for every day at the time that the member has set. Without a period, the hour is that of a 24-hour clock.
 */
export function makePurgePattern({ hour, minute, period }: PurgeSetting['scheduleTime']): string {
  const hourOfDay = period === 'PM' ? (Number(hour) % 12) + 12 : hour
  return `0 ${minute} ${hourOfDay} * * *`
}

/** Timers stop while the machine sleeps, so the time is checked at least this often. */
const LONGEST_WAIT_MS = 60_000

/** Throws if the pattern is invalid. */
export function schedule(pattern: string, clock: Clock, tick: () => void): Unsubscribe {
  const times = new Cron(pattern, { paused: true })
  const findNext = () => times.nextRun(new Date(clock.now()))?.getTime() ?? Infinity
  let next = findNext()
  let stopTimer: Unsubscribe = () => {}
  const wait = () => {
    stopTimer = clock.after(Math.min(Math.max(next - clock.now(), 0), LONGEST_WAIT_MS), () => {
      if (clock.now() >= next) {
        next = findNext()
        tick()
      }
      wait()
    })
  }
  wait()
  return () => stopTimer()
}

interface Oversize {
  maximumSize: number
  size: number
  scheduleTime: PurgeSetting['scheduleTime']
}

export function makePurge(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  toolRuns: ToolRuns,
) {
  const { clock, desktopNotification, libsBindingsStore } = options
  const tool = libsBindingsStore.nimbrelCLISmartBuildBinding

  /** Null if the cache is small enough. */
  async function findOversize(): Promise<Oversize | null> {
    const { maximumSize, scheduleTime } =
      (await state.readSettings())?.smartBuildSchedulePurgeManagement ?? {}
    if (!maximumSize || !scheduleTime) return null
    const size = await measureFolder(state.cache.folder)
    return maximumSize < size ? { maximumSize, size, scheduleTime } : null
  }

  function notify(status: InitiateMaximumScheduleMessage['status']): void {
    desktopNotification.showDesktopNotification({ title: NOTICES[status] })
    state.events.emit('initiateMaximumSchedule', { timestamp: clock.now(), status })
  }

  return {
    /** The cache may have shrunk while the purge waited, so it is measured again. */
    async purge(job: Job): Promise<void> {
      const oversize = await findOversize()
      if (!oversize) return
      const cacheDir = state.cache.folder
      state.hold(state.purgeMap, job)
      notify('running')
      managerLog.debug('runPurge', ['Running clear cache schedule', { ...oversize, cacheDir }])
      const cacheSizeLimit = String(oversize.maximumSize)
      await toolRuns.run(job, () => tool.maximumSchedulePurgeManagement({ cacheSizeLimit, cacheDir }))
    },
    findOversize,
    notify,
  }
}

export type Purge = ReturnType<typeof makePurge>

interface ScheduleOptions {
  state: SmartBuildManagerState
  options: SmartBuildManagerOptions
  purge: Purge
  jobs: Jobs
  /** The key of the purge job, which has no control. */
  purgeLockId: string
}

export function makePurgeSchedule({ state, options, purge, jobs, purgeLockId }: ScheduleOptions) {
  let stopSchedule: Unsubscribe = () => {}

  async function addPurgeJob(): Promise<void> {
    if (jobs.isBusy()) {
      if (!(await purge.findOversize())) return
      purge.notify('queue')
    }
    jobs.add(purgeLockId, 'purge')
  }

  const tick = () =>
    void addPurgeJob().catch((error) => managerLog.error('initiateMaximumSchedulerManagement', { error }))

  return {
    addPurgeJob,
    /** Restarts or ends the schedule according to the current settings. */
    async initiateMaximumSchedulerManagement(): Promise<void> {
      const setting = (await state.readSettings())?.smartBuildSchedulePurgeManagement
      if (!setting) return
      stopSchedule()
      stopSchedule = () => {}
      if (setting.selectedOption !== 'maximum-size' || !setting.maximumSize) return
      managerLog.debug('initiateMaximumSchedulerManagement', ['Initiate cron job', setting])
      try {
        stopSchedule = schedule(makePurgePattern(setting.scheduleTime), options.clock, tick)
      } catch (error) {
        managerLog.error('initiateMaximumSchedulerManagement', { error })
      }
    },
    stopMaximumSchedulerManagement: (): void => stopSchedule(),
  }
}
