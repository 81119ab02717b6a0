import { atom, useAtom } from 'jotai'

const openedDialogAtom = atom<'arguments' | 'settings' | null>(null)

/** The dialog of the top bar that is open, if any. */
export const useOpenedDialog = () => useAtom(openedDialogAtom)
