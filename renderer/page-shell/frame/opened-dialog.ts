import { atom, useAtom } from 'jotai'

const openedDialogAtom = atom<'arguments' | 'settings' | null>(null)

/** Which dialog of the top bar lies over the page. */
export const useOpenedDialog = () => useAtom(openedDialogAtom)
