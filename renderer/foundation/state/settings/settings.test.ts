import { expect, test } from 'vitest'

import { left, right } from '../../../../shared/core/result.ts'
import { LoadError, WriteError } from '../../../../shared/frame/named-states.ts'
import { DEFAULT_APP_SETTING } from '../../../../shared/frame/settings.ts'
import type { AppSetting } from '../../../../shared/frame/settings.ts'
import { installPageShell } from '../../testing/page-shell.ts'
import { act, renderHook } from '../../testing/render.tsx'
import {
  changeAppSetting,
  getAppSetting,
  removeSubscribedChannel,
  showScheduleTime,
  useAppSettings,
} from '../state.ts'

const missing = left(LoadError.make('ENOENT'))
const locked = left(LoadError.make(null))

/** A store with one entry. `save` can replace its answer to a write. */
function keepState(stored: unknown, save?: () => unknown) {
  const saved: AppSetting[] = []
  const asked: string[] = []
  let answer = stored
  installPageShell({
    async invoke(name, value) {
      const operation = name.split('/').at(-1) ?? ''
      asked.push(operation)
      if (operation === 'loadPersistentNamedState') return answer
      if (operation !== 'savePersistentNamedStateAsync') return right(null)
      if (save) return save()
      const { data } = value as { data: string }
      saved.push(JSON.parse(data) as AppSetting)
      answer = right(data)
      return right(true)
    },
  })
  return { saved, asked }
}

const { mcpServers: _servers, preferredDateFormat: _format, ...olderSetting } = DEFAULT_APP_SETTING

test.each([
  ['nothing', missing],
  ['invalid JSON', right('{')],
  ['an invalid record', right('{"cardSize":"huge"}')],
  ['a locked file', locked],
  ['the record of an older version', right(JSON.stringify(olderSetting))],
])('settings read from %s are complete', async (_, stored) => {
  keepState(stored)
  expect(await getAppSetting()).toEqual(DEFAULT_APP_SETTING)
})

test('a change keeps all other stored fields', async () => {
  // Null is one way to store "no limit".
  const own = { autoRedeployPlaystation: true, speedSetting: null }
  const { saved } = keepState(right(JSON.stringify({ ...olderSetting, ...own })))
  expect(await changeAppSetting({ cardSize: 'mini' })).toBe(true)
  expect(saved).toEqual([{ ...DEFAULT_APP_SETTING, ...own, cardSize: 'mini' }])
})

test('settings that cannot be read now are never overwritten', async () => {
  const { saved } = keepState(locked)
  expect(await changeAppSetting({ cardSize: 'mini' })).toBe(false)
  expect(saved).toEqual([])
})

test.each([
  ['is refused', () => left(WriteError.make(null))],
  ['fails', () => Promise.reject(new Error('no answer'))],
])('after a save that %s, every screen shows the stored settings', async (_, save) => {
  const stored = { ...DEFAULT_APP_SETTING, preferredDateFormat: 'UK' as const }
  keepState(right(JSON.stringify(stored)), save)
  const { result } = renderHook(useAppSettings, null)
  await act(async () => expect(await changeAppSetting({ cardSize: 'mini' })).toBe(false))
  expect(result.current).toEqual(stored)
})

test('every screen shows a change as soon as it is saved', async () => {
  keepState(missing)
  const screens = [renderHook(useAppSettings, null), renderHook(useAppSettings, null)]
  await act(() => changeAppSetting({ cardSize: 'mini' }).then(() => {}))
  expect(screens.map(({ result }) => result.current?.cardSize)).toEqual(['mini', 'mini'])
  const drawn = screens.map(({ result }) => result.count)
  await act(() => getAppSetting().then(() => {}))
  expect(screens.map(({ result }) => result.count)).toEqual(drawn)
})

test.each([
  ['13', undefined, '1', 'PM'],
  ['12', undefined, '0', 'PM'],
  ['09', undefined, '09', 'AM'],
  ['12', 'AM', '12', 'AM'],
] as const)(
  'the purge hour %s with the period %s is shown as %s %s',
  (hour, period, shownHour, shownPeriod) => {
    const shown = showScheduleTime({ hour, minute: '30', ...(period && { period }) })
    expect(shown).toEqual({ hour: shownHour, minute: '30', period: shownPeriod })
  },
)

test.each([
  ['{"ada":{"c1":null,"c2":{"t1":{"enabledAutoUpdate":true}}}}', true],
  ['{"ada":[]}', false],
])('the automatic updates stored by older versions, %s, are removed: %s', async (stored, isRemoved) => {
  const { asked } = keepState(right(stored))
  await removeSubscribedChannel()
  expect(asked.includes('removePersistentNamedState')).toBe(isRemoved)
})
