/*
 * Checks the order, skipping and cancelling of jobs with works that do nothing but log their start
 * and return a promise. Such a job stays running until the test calls finish with its key, which
 * settles that promise. Starts, ends and idling go into one shared log, so its order is what the
 * tests compare.
 */
import { expect, test } from 'vitest'

import { nextTask } from '../../../shared/core/tasks.ts'
import { makeJobs } from './jobs.ts'
import type { Job, Todo } from './jobs.ts'

/** Jobs that run until the test ends them. */
function makeTestJobs({ gone = new Set<string>() } = {}) {
  const log: string[] = []
  const running = new Map<string, PromiseWithResolvers<void>>()
  const work = (todo: Todo) => (job: Job) => {
    log.push(`${todo} ${job.key}${job.hasWaited ? ' after waiting' : ''}`)
    const ended = Promise.withResolvers<void>()
    // A later job with the same key replaces this entry, so finish reaches only the newest one.
    running.set(job.key, ended)
    return ended.promise
  }
  const jobs = makeJobs({
    works: {
      download: work('download'),
      verify: work('verify'),
      repair: work('repair'),
      purge: work('purge'),
    },
    canStart: (key) => !gone.has(key),
    changeOf: () => undefined,
    onChange: () => {},
    onEnd: (job) => void log.push(`end ${job.key}`),
    onIdle: () => void log.push('idle'),
  })
  const finish = async (key: string, error?: Error) => {
    const ended = running.get(key)!
    if (error) ended.reject(error)
    else ended.resolve()
    // The job's end and the start of the next one follow in later microtasks, so the test has to
    // wait before it reads the log.
    await nextTask()
  }
  return { jobs, log, finish }
}

test('jobs wait in the order of their first request, and only the newest request of each control counts', async () => {
  const { jobs, log, finish } = makeTestJobs()
  jobs.add('a', 'verify')
  jobs.add('b', 'download')
  jobs.add('c', 'download')
  jobs.add('b', 'repair')
  await finish('a')
  await finish('b')
  await finish('c')
  expect(log).toEqual([
    'verify a',
    'end a',
    'repair b after waiting',
    'end b',
    'download c after waiting',
    'end c',
    'idle',
  ])
})

test('neither a failed job nor a waiting job whose build is gone blocks the others', async () => {
  const gone = new Set<string>()
  const { jobs, log, finish } = makeTestJobs({ gone })
  jobs.add('a', 'download')
  jobs.add('b', 'verify')
  jobs.add('c', 'verify')
  // b is already queued here; canStart is asked again when its turn comes, and c starts instead.
  gone.add('b')
  await finish('a', new Error('unforeseen'))
  expect(log.slice(1)).toEqual(['end a', 'verify c after waiting'])
  gone.add('d')
  await finish('c')
  jobs.add('d', 'download')
  expect(jobs.isBusy()).toBe(false)
})

test('the late end of a cancelled job does not affect the next job of the same build', async () => {
  const { jobs, log, finish } = makeTestJobs()
  jobs.add('a', 'download')
  const finishOld = finish.bind(null, 'a')
  const old = jobs.progressMap.getLockedResource('a')!
  jobs.takeOut('a')
  expect(old.signal.aborted).toBe(true)
  // Takes the old job's resolver before the next add overwrites it, so the old work ends while the
  // new job holds the key.
  const ending = finishOld()
  jobs.add('a', 'download')
  await ending
  expect(jobs.isBusy()).toBe(true)
  expect(log).toEqual(['download a', 'end a', 'idle', 'download a'])
})
