import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { ThreeDotsLoading } from '../../corelib/waiting/three-dots-loading.tsx'
import styles from './end-of-list.module.css'

interface EndOfListProps {
  /** The result of an `endlessList` hook. */
  list: { rows: readonly unknown[]; hasNext: boolean; fetchNext(): void }
}

/** Loads more rows as soon as half of it has scrolled into view. Renders nothing when there are no more rows. */
export function EndOfList({ list }: EndOfListProps) {
  const { rows, hasNext, fetchNext } = list
  const row = useRef<HTMLDivElement>(null)
  const [isInView, setIsInView] = useState(false)
  const reach = useEffectEvent(fetchNext)
  useEffect(() => {
    if (!row.current) return
    // On a busy page, several changes arrive together, with the newest last.
    function look(seen: IntersectionObserverEntry[]) {
      const isReached = seen.at(-1)?.isIntersecting ?? false
      setIsInView(isReached)
      if (isReached) reach()
    }
    const observer = new IntersectionObserver(look, { threshold: 0.5 })
    observer.observe(row.current)
    return () => observer.disconnect()
    // After a short page it may still be visible, so it is observed again after each page and each new question.
  }, [rows, hasNext])
  return hasNext ? (
    <div ref={row} className={clsx(styles.row, !isInView && styles.isOutOfSight)}>
      <ThreeDotsLoading />
    </div>
  ) : null
}
