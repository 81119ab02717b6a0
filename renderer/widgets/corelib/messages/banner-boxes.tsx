/*
 * Frames banners in a box with a close button, either one banner or a carousel that advances on
 * its own. Both boxes report their root element to the caller through the same hook. The
 * carousel's state is a chosen index and a held flag; the timer, the arrows and the dots all work
 * by changing the index, which restarts the countdown. Neither box hides itself: closing calls
 * `onRemoveBanner`, and the owner has to stop rendering the box.
 */
import './banners.css'
import clsx from 'clsx'
import { Children, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { systemClock } from '../../../../shared/core/clock.ts'
import {
  CloseIcon,
  DIrectionBackCircleIcon,
  DirectionNextCircleIcon,
} from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'

/** The message types of the backend. */
export type BannerType = 'post-release' | 'pre-release' | 'maintenance' | 'incident' | 'info'

const NEXT_BANNER_MS = 10_000

interface BannerBoxProps {
  children?: ReactNode
  onRemoveBanner(): void
  /** Called with the element when the banner mounts, and with null when it unmounts. */
  setCustomRef?(box: HTMLElement | null): void
}

/**
 * The effect runs on mount and unmount only. The effect event reads the latest `setCustomRef`, so
 * a caller that passes a new function on every render does not get a null and the element again
 * each time.
 */
function useBox(setCustomRef: BannerBoxProps['setCustomRef']) {
  const box = useRef<HTMLDivElement>(null)
  const tell = useEffectEvent((element: HTMLElement | null) => setCustomRef?.(element))
  useEffect(() => {
    tell(box.current)
    return () => tell(null)
  }, [])
  return box
}

export function SingleBanner(props: BannerBoxProps & { bannerType: BannerType }) {
  const { children, bannerType, onRemoveBanner, setCustomRef } = props
  return (
    <div ref={useBox(setCustomRef)} className={clsx('bannerBox', bannerType)}>
      {children}
      <CloseControl onClick={onRemoveBanner} />
    </div>
  )
}

/** Shows its banners one after the other. Closing one closes them all. */
export function MultipleBanner({ children, onRemoveBanner, setCustomRef }: BannerBoxProps) {
  // `toArray` drops null, undefined and booleans, so a conditional child that is absent takes up
  // neither a slide nor a dot.
  const banners = Children.toArray(children)
  const [chosen, setChosen] = useState(0)
  const [isHeld, setIsHeld] = useState(false)
  // The list can shrink while a later banner is chosen: with `chosen` 3 and two banners left, this
  // gives 1, the last slide.
  const current = Math.min(chosen, banners.length - 1)
  // Adding the length keeps the left side of `%` from going negative. Of three banners, a step of
  // -1 from the first gives (0 - 1 + 3) % 3 = 2, the last one.
  const moveBy = (step: number) => setChosen((current + step + banners.length) % banners.length)

  const showNext = useEffectEvent(() => moveBy(1))
  useEffect(() => {
    // While the pointer is over the box no timer runs. Leaving starts a full new wait, not the
    // rest of the old one.
    if (isHeld) return
    // The result of `after` serves as the effect's cleanup, so a manual move replaces the pending
    // step instead of adding a second one.
    return systemClock.after(NEXT_BANNER_MS, () => showNext())
  }, [chosen, isHeld])

  return (
    <div
      ref={useBox(setCustomRef)}
      className="bannerBox bannerCarousel"
      role="group"
      aria-roledescription="carousel"
      onMouseEnter={() => setIsHeld(true)}
      onMouseLeave={() => setIsHeld(false)}
    >
      <div key={current} className="bannerSlide">
        {banners[current]}
      </div>
      <div className="bannerControls">
        <button type="button" title="Previous" className="bannerControl" onClick={() => moveBy(-1)}>
          <DIrectionBackCircleIcon size={16} isUseDefaultColor={false} />
        </button>
        {banners.map((_, index) => (
          <button
            key={index}
            type="button"
            title={`${index + 1} of ${banners.length}`}
            aria-current={index === current}
            className="bannerDot"
            onClick={() => setChosen(index)}
          />
        ))}
        <button type="button" title="Next" className="bannerControl" onClick={() => moveBy(1)}>
          <DirectionNextCircleIcon size={16} isUseDefaultColor={false} />
        </button>
        <CloseControl onClick={onRemoveBanner} />
      </div>
    </div>
  )
}

const CloseControl = ({ onClick }: { onClick(): void }) => (
  <button type="button" className="bannerControl" title={t('common.close')} onClick={() => onClick()}>
    <CloseIcon size={32} />
  </button>
)
