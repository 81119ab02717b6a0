/** A member's lists of channels take only so many. */
import { atom, useAtom, useSetAtom } from 'jotai'

import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { CHANNEL_PER_TYPE_LIMIT, useSubscribedChannels } from './subscribed-channels.ts'
import type { SubscribedChannels } from './subscribed-channels.ts'

/** What cannot be done with a channel while the member follows as many as allowed. */
export const UnableToMoveChannelEnum = Enum('join', 'archive', 'unarchive', 'create', 'playtest')
type Refused = NameOf<typeof UnableToMoveChannelEnum>

const refusalAtom = atom<{ isShow: boolean; type?: Refused }>({ isShow: false })

/** What the member is told just now. */
export const useChannelRefusal = () => useAtom(refusalAtom)

type List = keyof SubscribedChannels

export function useChannelLimits() {
  const { data } = useSubscribedChannels()
  const tell = useSetAtom(refusalAtom)
  const hasRoom = (list: List) => data[list].length < CHANNEL_PER_TYPE_LIMIT
  /** Tells the member so: `if (refuseIfFull('archive', 'archived')) return`. */
  function refuseIfFull(type: Refused, list: List): boolean {
    const isFull = !hasRoom(list)
    if (isFull) tell({ isShow: true, type })
    return isFull
  }
  return { hasRoom, refuseIfFull }
}
