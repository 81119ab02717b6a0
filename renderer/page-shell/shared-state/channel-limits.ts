/** The limits to how many channels a member can follow. */
import { atom, useAtom, useSetAtom } from 'jotai'

import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { CHANNEL_PER_TYPE_LIMIT, useSubscribedChannels } from './subscribed-channels.ts'
import type { SubscribedChannels } from './subscribed-channels.ts'

/** The action that was refused because the member already follows the maximum number of channels. */
export const UnableToMoveChannelEnum = Enum('join', 'archive', 'unarchive', 'create', 'playtest')
type Refused = NameOf<typeof UnableToMoveChannelEnum>

const refusalAtom = atom<{ isShow: boolean; type?: Refused }>({ isShow: false })

/** The refusal that the member currently sees. */
export const useChannelRefusal = () => useAtom(refusalAtom)

type List = keyof SubscribedChannels

export function useChannelLimits() {
  const { data } = useSubscribedChannels()
  const tell = useSetAtom(refusalAtom)
  const hasRoom = (list: List) => data[list].length < CHANNEL_PER_TYPE_LIMIT
  /** Shows the refusal if the list is full: `if (refuseIfFull('archive', 'archived')) return`. */
  function refuseIfFull(type: Refused, list: List): boolean {
    const isFull = !hasRoom(list)
    if (isFull) tell({ isShow: true, type })
    return isFull
  }
  return { hasRoom, refuseIfFull }
}
