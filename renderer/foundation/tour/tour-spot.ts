import { useLayoutEffect, useRef } from 'react'

import styles from './tour-spot.module.css'
import type { TourStepName } from './steps.ts'
import { useOnboardingTourStep } from './tour.ts'

/**
 * Highlights an element during its tour step: `<nav ref={spot.ref} className={spot.className}>`. Without a step, it is
 * never highlighted.
 */
export function useTourSpot<Element extends HTMLElement = HTMLElement>(step: TourStepName | undefined) {
  const { currentTourStep, highlightTourElement } = useOnboardingTourStep()
  const isHighlighted = step !== undefined && currentTourStep === step
  const ref = useRef<Element>(null)
  useLayoutEffect(
    () => (isHighlighted && ref.current ? highlightTourElement(ref.current) : undefined),
    [isHighlighted, highlightTourElement],
  )
  return { ref, className: isHighlighted ? styles.highlightElement : undefined, isHighlighted }
}
