import clsx from 'clsx'
import { createContext, use } from 'react'
import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'

import styles from './root-level-container.module.css'
import { Attachment, useAttachedElement } from './attachment.tsx'

/**
 * Makes a kind of container directly under the body, so that the screen that opens an overlay neither clips nor covers
 * it. Without a provider, overlays go into the body itself.
 */
export function generateRootLevelContainer({
  IDENTIFIER,
  className,
}: {
  IDENTIFIER: string
  className: string | undefined
}) {
  const Context = createContext<HTMLElement | null>(null)
  const classNames = clsx(IDENTIFIER, className, styles.rootLevelContainer)

  function Provide({ value, children }: { value: HTMLElement; children: ReactNode }) {
    return <Context value={value}>{children}</Context>
  }

  function ProvideFromNewElement({ children }: { children: ReactNode }) {
    const { element, attach } = useAttachedElement(document.body, classNames)
    return (
      <Attachment attach={attach}>
        <Provide value={element}>{children}</Provide>
      </Attachment>
    )
  }

  const useAsBorrowed = (): HTMLElement => use(Context) ?? document.body

  const useOnTopOf = (node: ReactNode) => createPortal(node, useAsBorrowed())

  return Object.freeze({
    Context,
    Provide,
    ProvideFromNewElement,
    useAsBorrowed,
    /** This is a hook, too: call it only while a component renders. */
    renderOnTopOf: useOnTopOf,
  })
}
