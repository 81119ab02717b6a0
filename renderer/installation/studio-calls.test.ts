import { expect, test } from 'vitest'

import { scriptBackend } from '../page-shell/data/scripted-backend.ts'
import { makeKnown } from './samples/make-known.ts'
import { makeStudioCalls } from './studio-calls.ts'

const seen = makeKnown({ track: 'Desktop' }).installation.destination!
const { status, basic } = seen.buildInfoBasicStatusPair!

test.each([
  ['is deleted if nobody has changed it', {}, ['DELETE']],
  ['is kept if a colleague has renamed it', { build_name: 'Release' }, []],
])('a build %s', async (_, now, expected) => {
  const { apiAsyncParam, asked } = scriptBackend({
    [`/builds/${seen.build.id}`]: { ...seen.build, ...now },
    '/status': [{ ...status, version: seen.build.id }],
    '/basic': basic!,
  })
  const studio = makeStudioCalls({ apiAsyncParam, namespace: 'quayside', userId: 'ada' })
  await studio.deleteBuild('ferrow-isle', seen)
  expect(asked.map((request) => request.split(' ')[0]).filter((method) => method === 'DELETE')).toEqual(
    expected,
  )
})
