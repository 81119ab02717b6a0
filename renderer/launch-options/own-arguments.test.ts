import { expect, test } from 'vitest'

import { left, right } from '../../shared/core/result.ts'
import { LoadError } from '../../shared/frame/named-states.ts'
import { installPageShell } from '../foundation/testing/page-shell.ts'
import {
  findOwnArguments,
  LaunchArgsOptions,
  loadTrackLocalLaunchArgumentV2,
  removeTrackLocalLaunchArgumentV2,
  saveTrackLocalLaunchArgument,
} from './own-arguments.ts'

const CURRENT = 'track-local-launch-args-with-option'
const OLDER = 'track-local-launch-args'
const { replace, runAfterTrackBuildsLA: after } = LaunchArgsOptions
const locked = left(LoadError.make(null))

/** Stands in for the named states on this machine. Their values are texts. */
function keepStates(states: Record<string, unknown>) {
  installPageShell({
    async invoke(name, value) {
      const { key, data } = value as { key: string[]; data: string }
      if (name.endsWith('savePersistentNamedStateAsync')) states[key[0]!] = right(data)
      return name.endsWith('loadPersistentNamedState')
        ? (states[key[0]!] ?? left(LoadError.make('ENOENT')))
        : right(true)
    },
  })
  return states
}

const entry = (launchArguments: string, option: string = replace) => ({ launchArguments, option })
const stored = (entries: object) => right(JSON.stringify(entries))

test.each([
  ['the newest text of a track is saved', undefined, stored({ t: entry('-b') })],
  [
    'other tracks keep their entries',
    stored({ u: entry('-u', after) }),
    stored({ u: entry('-u', after), t: entry('-b') }),
  ],
  ['an invalid store is replaced', stored({ u: entry('-u', 'sideways') }), stored({ t: entry('-b') })],
  ['a store that can’t be read at the moment stays unchanged', locked, locked],
])('%s', async (_, before, afterwards) => {
  const states = keepStates({ [CURRENT]: before })
  const save = (launchArguments: string) =>
    saveTrackLocalLaunchArgument({ trackIdOrVersionId: 't', launchArguments, option: replace })
  await Promise.all([save('-a'), save('-b')])
  expect(states[CURRENT]).toEqual(afterwards)
})

test("a track's arguments move from the older store to the current one when they are read", async () => {
  const states = keepStates({ [OLDER]: stored({ t: '-old', v: '-never of a version' }) })
  expect(await findOwnArguments({ versionId: 'v' })).toBeNull()
  expect(await findOwnArguments({ trackId: 't', versionId: 'v' })).toEqual(entry('-old'))
  expect(states).toEqual({
    [OLDER]: stored({ v: '-never of a version' }),
    [CURRENT]: stored({ t: entry('-old') }),
  })
})

test('removing creates no missing store, and leaves an empty one after the last entry', async () => {
  const states = keepStates({})
  await removeTrackLocalLaunchArgumentV2({ trackId: 't' })
  expect(states).toEqual({})
  await saveTrackLocalLaunchArgument({ trackIdOrVersionId: 't', ...entry('-a'), option: after })
  await removeTrackLocalLaunchArgumentV2({ trackId: 't' })
  expect(await loadTrackLocalLaunchArgumentV2()).toEqual({})
})
