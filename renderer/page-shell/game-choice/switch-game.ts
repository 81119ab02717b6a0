import { atom, useAtom } from 'jotai'

const isSwitchGameOpenAtom = atom(false)
const isSelectFirstGameOpenAtom = atom(false)

/** Whether a choice of games covers the page (`isSwitchGameOpen`) or replaces it (`isSelectFirstGameOpen`). */
export function useSwitchGameContext() {
  const [isSwitchGameOpen, setIsSwitchGameOpen] = useAtom(isSwitchGameOpenAtom)
  const [isSelectFirstGameOpen, setIsSelectFirstGameOpen] = useAtom(isSelectFirstGameOpenAtom)
  return { isSwitchGameOpen, setIsSwitchGameOpen, isSelectFirstGameOpen, setIsSelectFirstGameOpen }
}
