/** State that several screens of channels share. */
import { atom, useAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

import { boolean } from '../../../shared/core/codec.ts'
import { keptHere } from '../../foundation/hooks/hooks.ts'

const isCreateChannelModalOpenAtom = atom(false)

/** Any page may open the dialog for a new channel. The sidebar renders it. */
export const useCreateChannelModal = () => useAtom(isCreateChannelModalOpenAtom)

const keptJoinedChannelToggle = keptHere('show_joined_channel_key', boolean, true)
const isShowJoinedChannelAtom = atomWithLazy(keptJoinedChannelToggle.get)

/** Whether the list of channels to join also shows those that the member already follows. */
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
