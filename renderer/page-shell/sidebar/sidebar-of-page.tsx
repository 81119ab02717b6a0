import { atom, useAtomValue, useSetAtom } from 'jotai'
import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'

import styles from './sidebar.module.css'

const placeAtom = atom<HTMLElement | null>(null)

export const PlaceOfPage = () => <div ref={useSetAtom(placeAtom)} className={styles.ofPage} />

/** Replaces the game's menu and channels in the sidebar while it is mounted. */
export function SidebarOfPage({ children }: { children: ReactNode }) {
  const place = useAtomValue(placeAtom)
  return place && createPortal(children, place)
}
