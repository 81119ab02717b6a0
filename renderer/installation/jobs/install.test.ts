import { expect, test, vi } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import type { ActionApis } from '../engine.ts'
import { makeKnown } from '../samples/make-known.ts'
import type { Sample } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import type { CardTools } from './card-jobs.ts'
import { install, update } from './install.tsx'

const updatable: Sample = { track: 'Desktop', state: 'ready', hasUpdate: true }
const elsewhere = { controlId: 'other' } as Awaited<ReturnType<ActionApis['checkDestinationBuildAvailable']>>
const drive = { driveLetter: 'd:', usage: 'stage', requiredSpace: 2, availableSpace: 1 } as const
const full: Partial<ActionApis> = { checkRoom: async () => right([{ ...drive, isInsufficient: true }]) }
const here: Partial<ActionApis> = { checkDestinationBuildAvailable: async () => elsewhere }

test.each<[string, typeof install, Sample, Partial<ActionApis>, asked: number, folder: string]>([
  ['a download asks for its folder', install, { track: 'Desktop' }, {}, 1, 'E:\\chosen'],
  [
    'a build that is already installed is downloaded without asking for a folder',
    install,
    { track: 'Desktop' },
    here,
    0,
    '',
  ],
  ['an update goes beside the installed build', update, updatable, {}, 0, 'D:\\Kelvo\\Builds'],
  ['an update on a full drive asks for another folder', update, updatable, full, 1, 'E:\\chosen'],
  [
    'an update to a build that is already installed needs no folder',
    update,
    updatable,
    { ...full, ...here },
    0,
    '',
  ],
])('%s', async (_, job, sample, apis, asked, installationDir) => {
  const begin = vi.fn(async () => right({ controlId: 'control', appDirectory: '', isDownloading: true }))
  const ask = vi.fn(async () => 'E:\\chosen')
  const tools = {
    known: makeKnown(sample),
    engine: makeStandInEngine({ apis: { addInstallJob: begin, addUpdateJob: begin, ...apis } }).engine,
    notify: { warn() {} },
    storage: { clearByTrackId() {}, clearAllUpdateError() {} },
    ask,
  }
  await job.run(tools as unknown as CardTools)
  expect(ask).toHaveBeenCalledTimes(asked)
  expect(begin).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ installationDir }))
})
