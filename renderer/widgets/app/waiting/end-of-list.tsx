import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { ThreeDotsLoading } from '../../corelib/waiting/three-dots-loading.tsx'
import styles from './end-of-list.module.css'

interface EndOfListProps {
  /** A list that grows, as an endless list of backend data gives it. */
  list: { rows: readonly unknown[]; hasNext: boolean; fetchNext(): void }
}

/** Asks for more rows as soon as half of it has come into view. Gone when there are none. */
export function EndOfList({ list }: EndOfListProps) {
  const { rows, hasNext, fetchNext } = list
  const row = useRef<HTMLDivElement>(null)
  const [isInView, setIsInView] = useState(false)
  const reach = useEffectEvent(fetchNext)
  useEffect(() => {
    if (!row.current) return
    // A busy page hears of several changes at once, the newest last.
    function look(seen: IntersectionObserverEntry[]) {
      const isReached = seen.at(-1)?.isIntersecting ?? false
      setIsInView(isReached)
      if (isReached) reach()
    }
    const observer = new IntersectionObserver(look, { threshold: 0.5 })
    observer.observe(row.current)
    return () => observer.disconnect()
    // Few rows may leave it in view, so it is looked at again after each page, and after each new question.
  }, [rows, hasNext])
  return hasNext ? (
    <div ref={row} className={clsx(styles.row, !isInView && styles.isOutOfSight)}>
      <ThreeDotsLoading />
    </div>
  ) : null
}
