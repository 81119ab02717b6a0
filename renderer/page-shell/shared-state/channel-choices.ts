/** What the screens of channels share about what the member has opened and hidden. */
import { atom, useAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

import { boolean } from '../../../shared/core/codec.ts'
import { keptHere } from '../../foundation/hooks/hooks.ts'

const isCreateChannelModalOpenAtom = atom(false)

/** Any page may begin a new channel. The sidebar shows the dialog. */
export const useCreateChannelModal = () => useAtom(isCreateChannelModalOpenAtom)

const keptJoinedChannelToggle = keptHere('show_joined_channel_key', boolean, true)
const isShowJoinedChannelAtom = atomWithLazy(keptJoinedChannelToggle.get)

/** Whether the member finds the channels that they follow already among those that they could join. */
export function useJoinedChannelToggle() {
  const [isShowJoinedChannel, setIsShown] = useAtom(isShowJoinedChannelAtom)
  const onChangeIsShowJoinedChannel = useCallback(
    () =>
      setIsShown((wasShown) => {
        keptJoinedChannelToggle.set(!wasShown)
        return !wasShown
      }),
    [setIsShown],
  )
  return { isShowJoinedChannel, onChangeIsShowJoinedChannel }
}
