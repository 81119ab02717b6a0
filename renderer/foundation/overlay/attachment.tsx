import { createContext, use, useCallback, useInsertionEffect, useState } from 'react'
import type { ReactNode } from 'react'

const AttachOuter = createContext(() => {})

/**
 * A new element under `parent` for as long as the component is mounted. It is attached before anything inside it is
 * focused or measured.
 */
export function useAttachedElement(parent: HTMLElement, className?: string) {
  const attachOuter = use(AttachOuter)
  const [element] = useState(() => makeElement(className))

  // React runs the effects of inner components first. So each component attaches the outer elements before its own,
  // and the elements are in the page in the order in which the components are nested.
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

/** Wrap everything that a component with an attached element renders. */
export function Attachment({ attach, children }: { attach: () => void; children: ReactNode }) {
  return <AttachOuter value={attach}>{children}</AttachOuter>
}

function makeElement(className = ''): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  return element
}
