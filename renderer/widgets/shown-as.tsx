import type { ReactNode } from 'react'

const states: Record<string, string> = {
  hover: 'hover',
  active: 'press',
  focus: 'focus',
  'focus-visible': 'focus',
}

/** Adds to every rule for a state that elements may also be marked with it. */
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
  /** Selects the element inside the widget that the pointer would be on. */
  part?: string
  children: ReactNode
}

/** Draws a widget of the gallery as if the pointer or the keyboard were on it. */
export const ShownAs = ({ state, part = '*', children }: ShownAsProps) => (
  <span style={{ display: 'contents' }} ref={(box) => mark(box?.querySelector(part), state)}>
    {children}
  </span>
)
