/*
 * Puts the text twice in one track and derives the animation's duration from the track's width, so
 * that long and short texts move at the same speed.
 */
import './marquee.css'
import clsx from 'clsx'
import { useLayoutEffect, useRef } from 'react'
import type { ReactNode } from 'react'

const PIXELS_PER_SECOND = 50

/** Scrolls a line of text endlessly. Hovering pauses it. */
export function Marquee({ children, className }: { children: ReactNode; className?: string }) {
  const track = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const { current } = track
    // Half the track is one copy: 1000 pixels give 500 / 50 = 10 seconds. Without a dependency
    // list this runs after every render, so a changed text is measured again.
    if (current) current.style.animationDuration = `${current.scrollWidth / 2 / PIXELS_PER_SECOND}s`
  })

  return (
    <div className={clsx('marquee', className)} aria-hidden>
      <div ref={track} className="marqueeTrack">
        <div className="marqueeText">{children}</div>
        <div className="marqueeText">{children}</div>
      </div>
    </div>
  )
}
