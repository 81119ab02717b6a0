import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'

import { anything, dictionary } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { right } from '../../../shared/core/result.ts'
import { cachedQuery } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { keptByMember, useMember } from '../../foundation/state/state.ts'

type Entries = Readonly<Record<string, unknown>>

const nothing: Entries = {}

/**
 * Creates a hook for a map that is stored for each member and shared by all components:
 *
 *   const useDevkits = memberMap('track-default-device-devkit', DefaultDevkitDeviceCodec)
 *   const { entries, change } = useDevkits()
 *   await change(trackId, () => devkit)
 *
 * Entries that this hub can't read, such as those of a newer one, are hidden but kept.
 */
export function memberMap<Value>(name: string, codec: Codec<Value>) {
  const kept = keptByMember(name, dictionary(anything))
  const oneByOne = inTurn()
  const load = async (userId: string): Promise<Entries> => (await kept.load(userId)) ?? nothing
  const useEntries = cachedQuery(name, async ({ userId }: Caller & { userId: string }) =>
    right(await load(userId)),
  )

  return function useMemberMap() {
    const { userId } = useMember().user
    const client = useQueryClient()
    const { data = nothing } = useEntries({ userId })

    /** Resolves to false when the change couldn't be saved. */
    const update = useCallback(
      (make: (entries: Entries) => Entries): Promise<boolean> =>
        oneByOne(async () => {
          const changed = make(await load(userId))
          const isKept = await kept.save(userId, changed)
          if (isKept) client.setQueryData([...useEntries.key, { userId }], changed)
          return isKept
        }),
      [client, userId],
    )
    const change = useCallback(
      (key: string, make: (current: Value | undefined) => Value) =>
        update((entries) => {
          const current = entries[key]
          return { ...entries, [key]: make(codec.is(current) ? current : undefined) }
        }),
      [update],
    )
    const remove = useCallback(
      (isGone: (key: string, value: Value | undefined) => boolean) =>
        update((entries) => {
          const stays = ([key, value]: [string, unknown]) => !isGone(key, codec.is(value) ? value : undefined)
          return Object.fromEntries(Object.entries(entries).filter(stays))
        }),
      [update],
    )
    return { entries: useMemo(() => onlyValid(data, codec), [data]), change, remove }
  }
}

export const onlyValid = <Value>(entries: Entries, codec: Codec<Value>): Readonly<Record<string, Value>> =>
  Object.fromEntries(Object.entries(entries).filter((entry): entry is [string, Value] => codec.is(entry[1])))
