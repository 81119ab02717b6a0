import { useEffect, useEffectEvent, useRef } from 'react'

import styles from './tour-spot.module.css'
import type { OnboardingTourStep } from './steps.ts'
import { useOnboardingTourStep } from './tour.ts'

/** Lets the tour point at an element: `<nav ref={spot.ref} className={spot.className}>`. Without a step, it never does. */
export function useTourSpot<Element extends HTMLElement = HTMLElement>(step: OnboardingTourStep | undefined) {
  const { currentTourStep, setHighlightTourElementPosition } = useOnboardingTourStep()
  const isHighlighted = step !== undefined && currentTourStep === step
  const ref = useRef<Element>(null)
  const report = useEffectEvent(() => {
    if (!ref.current) return
    const { top, left, height, width } = ref.current.getBoundingClientRect()
    setHighlightTourElementPosition({ top, left, height, width })
  })
  useEffect(() => {
    if (isHighlighted) report()
  }, [isHighlighted])
  return { ref, className: isHighlighted ? styles.highlightElement : undefined, isHighlighted }
}
