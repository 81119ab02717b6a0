import { expect, test } from 'vitest'

import type { SmartBuildProgress } from '../../shared/installers/smart-build-channels.ts'
import { addSavedProgress } from '../installation-orchestration/installation-orchestration.ts'
import { transfer } from '../installation/samples/states.ts'
import { describePlainWork, describeSmartWork } from './work.ts'
import type { Work } from './work.ts'

const read = (work: Work | null) => work && [work.text, work.share]

test('the progress of a plain build', () => {
  expect(read(describePlainWork('preparing', null, null))).toEqual(['Preparing ...', null])
  expect(read(describePlainWork('downloading', transfer(0, 100), null))).toEqual(['Downloading...', 0])
  expect(read(describePlainWork('downloading', transfer(63, 100), null))).toEqual(['Downloading...', 0.63])
  expect(read(describePlainWork('paused', null, null))).toEqual(['Download Paused', null])
  expect(read(describePlainWork('verifying', null, { checked: 27, total: 100 }))).toEqual([
    'Verifying ...',
    0.27,
  ])
  expect(describePlainWork('ready', transfer(100, 100), null)).toBeNull()
})

const counted = (done: number, all: number): SmartBuildProgress => ({
  current: 1,
  total: 2,
  current_byte: done,
  total_byte: all,
})
const jobs = { status: 'remaining-db-job', remaining_db_job: 25, remaining_db_job_initial: 100 }

test('the progress of a smart build', () => {
  const saved = { current_byte: 40, total_byte: 100, current_files: 4, total_files: 10 }
  const resumed = addSavedProgress(saved, counted(10, 60))
  expect(read(describeSmartWork('downloading', false, resumed))).toEqual(['Downloading...', 0.5])
  expect(read(describeSmartWork('paused', false, addSavedProgress(saved, null)))).toEqual([
    'Download Paused',
    0.4,
  ])
  expect(read(describeSmartWork('downloading', false, null))).toEqual(['Preparing ...', null])
  expect(read(describeSmartWork('ready', true, null))).toEqual(['Queued ...', null])
  expect(read(describeSmartWork('staging', false, counted(3, 4)))).toEqual(['Staging...', 0.75])
  expect(read(describeSmartWork('staging', false, { ...counted(4, 4), ...jobs }))).toEqual([
    'Finishing...',
    0.75,
  ])
  // A check counts files instead of bytes.
  expect(read(describeSmartWork('verifying', false, { current: 1, total: 4 }))).toEqual([
    'Verifying ...',
    0.25,
  ])
})
