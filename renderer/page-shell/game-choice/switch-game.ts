import { atom, useAtom } from 'jotai'

const isSwitchGameOpenAtom = atom(false)
const isSelectFirstGameOpenAtom = atom(false)

/** What lies over the page, or takes its place, while the member comes to another game. */
export function useSwitchGameContext() {
  const [isSwitchGameOpen, setIsSwitchGameOpen] = useAtom(isSwitchGameOpenAtom)
  const [isSelectFirstGameOpen, setIsSelectFirstGameOpen] = useAtom(isSelectFirstGameOpenAtom)
  return { isSwitchGameOpen, setIsSwitchGameOpen, isSelectFirstGameOpen, setIsSelectFirstGameOpen }
}
