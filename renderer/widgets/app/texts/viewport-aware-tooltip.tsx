import clsx from 'clsx'
import { useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react'
import type { CSSProperties, ReactNode } from 'react'

import { useResizeAndScrollObserverOnElement } from '../../../foundation/hooks/hooks.ts'
import { generateRootLevelContainer } from '../../../foundation/overlay/overlay.ts'
import type { ViewportAwareTooltipControl } from './viewport-aware-tooltip-control.ts'
import styles from './viewport-aware-tooltip.module.css'
import {
  placeOnForcedSide,
  placeTowardsMiddle,
  ViewportAwareTooltipForcePosition,
} from './viewport-placement.ts'

export { ViewportAwareTooltipControl } from './viewport-aware-tooltip-control.ts'
export { ViewportAwareTooltipForcePosition }

const MARGIN = 14

export const ViewportAwareTooltipStyles = { white: styles.white }

export const ViewportAwareTooltipRootElement = generateRootLevelContainer({
  IDENTIFIER: 'NIMBREL-VIEWPORT-AWARE-TOOLTIP-ROOT-ELEMENT',
  className: styles.root,
})

export interface ViewportAwareTooltipAdditionalConfig {
  forcePosition?: ViewportAwareTooltipForcePosition
  showCaretOnForcePosition?: boolean
}

export const ViewportAwareTooltipAdditionalConfig = {
  equal: (one: ViewportAwareTooltipAdditionalConfig, other: ViewportAwareTooltipAdditionalConfig): boolean =>
    one.forcePosition === other.forcePosition &&
    one.showCaretOnForcePosition === other.showCaretOnForcePosition,
}

interface PlacementQuestion {
  anchorElement: Element
  bodyElement: Element
  selfElement: Element
  margin: number
  override?: ViewportAwareTooltipAdditionalConfig
}

export function calculateTooltipStyleFromAnchorAndBodyElement(question: PlacementQuestion) {
  const { anchorElement, bodyElement, selfElement, margin, override } = question
  const anchor = anchorElement.getBoundingClientRect()
  const side = override?.forcePosition
  if (side) {
    const style = placeOnForcedSide(side, anchor, selfElement.getBoundingClientRect(), margin)
    return { style, caretStyle: caretStyleOf(override) }
  }
  const page = { width: bodyElement.clientWidth, height: bodyElement.clientHeight }
  return { style: placeTowardsMiddle(anchor, page, margin), caretStyle: undefined }
}

/** Only a tooltip on a forced side has an arrow. */
function caretStyleOf(config?: ViewportAwareTooltipAdditionalConfig) {
  const { forcePosition, showCaretOnForcePosition = true } = config ?? {}
  if (!forcePosition || !showCaretOnForcePosition) return undefined
  return { container: clsx(styles.caretContainer, styles[forcePosition]), caret: styles.caret }
}

interface ViewportAwareTooltipProps {
  anchorElement: HTMLElement | null | undefined
  control?: ViewportAwareTooltipControl
  children?: ReactNode
  /** For the bubble, and for the box of the arrow. */
  style?: CSSProperties
  /** For the outer box. */
  className?: string
  override?: ViewportAwareTooltipAdditionalConfig
}

export function ViewportAwareTooltip(props: ViewportAwareTooltipProps) {
  const { anchorElement, control, children, style, className, override } = props
  const box = useRef<HTMLDivElement>(null)
  const isVisible = useIsPointedAt(anchorElement)
  const caretStyle = caretStyleOf(override)

  // Each of these renders the tooltip again, which also updates its position.
  useResizeAndScrollObserverOnElement(isVisible ? anchorElement : null)
  useResizeAndScrollObserverOnElement(isVisible ? document.body : null)
  useRenderOnRecalculate(control)

  useLayoutEffect(() => {
    if (!box.current || !anchorElement || !isVisible) return
    const { style: distances } = calculateTooltipStyleFromAnchorAndBodyElement({
      anchorElement,
      bodyElement: document.body,
      selfElement: box.current,
      margin: MARGIN,
      override,
    })
    setDistances(box.current, distances)
  })

  return ViewportAwareTooltipRootElement.renderOnTopOf(
    <div ref={box} role="tooltip" className={clsx(styles.tooltipContainer, className)} style={outsidePage}>
      {caretStyle && (
        <div className={clsx(caretStyle.container, isVisible && styles.visible)} style={style}>
          <div className={caretStyle.caret} />
        </div>
      )}
      <div className={clsx(styles.tooltip, isVisible && styles.visible)} style={style}>
        {children}
      </div>
    </div>,
  )
}

/** Off-screen, until the first position has been calculated. */
const outsidePage: CSSProperties = { right: '100%', top: '100%' }

function setDistances(box: HTMLElement, distances: Record<string, number>) {
  for (const edge of ['left', 'top', 'right', 'bottom'] as const) {
    const distance = distances[edge]
    box.style[edge] = distance === undefined ? 'auto' : `${distance}px`
  }
}

function useIsPointedAt(anchor: HTMLElement | null | undefined): boolean {
  const [isPointedAt, setIsPointedAt] = useState(false)
  useEffect(() => {
    if (!anchor) return
    const controller = new AbortController()
    const { signal } = controller
    const show = () => setIsPointedAt(true)
    const hide = () => setIsPointedAt(false)
    anchor.addEventListener('mouseover', show, { signal })
    anchor.addEventListener('mouseout', hide, { signal })
    anchor.addEventListener('focusin', show, { signal })
    anchor.addEventListener('focusout', hide, { signal })
    return () => {
      controller.abort()
      hide()
    }
  }, [anchor])
  return isPointedAt
}

function useRenderOnRecalculate(control: ViewportAwareTooltipControl | undefined) {
  const [, render] = useReducer((count: number) => count + 1, 0)
  const events = control?.events
  useEffect(() => events?.subscribe('recalculate', render), [events])
}
