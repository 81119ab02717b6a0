import type { ReactNode } from 'react'

const states: Record<string, string> = {
  hover: 'hover',
  active: 'press',
  focus: 'focus',
  'focus-visible': 'focus',
}

/** Extends every CSS rule for a state, such as `:hover`, to elements that are marked with that state. */
function letStatesBeShown(): void {
  for (const sheet of document.styleSheets) {
    for (const [index, { cssText }] of [...sheet.cssRules].entries()) {
      const marked = cssText.replaceAll(
        /:(hover|active|focus-visible|focus)(?![\w-])/g,
        (selector, name: string) => `:is(${selector}, [data-shown~='${states[name]}'])`,
      )
      if (marked === cssText) continue
      sheet.deleteRule(index)
      sheet.insertRule(marked, index)
    }
  }
}

let preparedSheets = 0

function mark(element: Element | null | undefined, state: string): void {
  if (document.styleSheets.length > preparedSheets) letStatesBeShown()
  preparedSheets = document.styleSheets.length
  element?.setAttribute('data-shown', state)
}

interface ShownAsProps {
  state: 'hover' | 'hover press' | 'focus'
  /** A selector for the part of the widget that has the state. */
  part?: string
  children: ReactNode
}

/** Shows a widget in the gallery as if it were hovered, pressed or focused. */
export const ShownAs = ({ state, part = '*', children }: ShownAsProps) => (
  <span style={{ display: 'contents' }} ref={(box) => mark(box?.querySelector(part), state)}>
    {children}
  </span>
)
