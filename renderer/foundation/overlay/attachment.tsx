import { createContext, use, useCallback, useInsertionEffect, useState } from 'react'
import type { ReactNode } from 'react'

const AttachOuter = createContext(() => {})

/**
 * An element of its own under `parent`, for as long as the component is mounted. It is there before anything in
 * it takes the focus or is measured.
 */
export function useAttachedElement(parent: HTMLElement, className?: string) {
  const attachOuter = use(AttachOuter)
  const [element] = useState(() => makeElement(className))

  // Effects run from the inside out. Each component therefore lets those around it go first, so that the
  // elements stand in the page in the order in which the components are nested.
  const attach = useCallback(() => {
    attachOuter()
    if (element.parentNode !== parent) parent.append(element)
  }, [attachOuter, element, parent])

  useInsertionEffect(() => {
    attach()
    return () => element.remove()
  }, [attach, element])

  return { element, attach }
}

/** Goes around everything that a component with an attached element draws. */
export function Attachment({ attach, children }: { attach: () => void; children: ReactNode }) {
  return <AttachOuter value={attach}>{children}</AttachOuter>
}

function makeElement(className = ''): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  return element
}
