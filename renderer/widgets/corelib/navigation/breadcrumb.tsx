/*
 * Builds a breadcrumb trail from items that may be plain content, links, or links with a menu. The
 * link and dropdown variants both wrap their content in `BreadcrumbItem`, which adds the
 * separator. The dropdown owns the open state and gives it, with a toggle function, to the shared
 * menu hook, which returns the refs and the key handler for the menu.
 */
import './breadcrumb.css'
import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'

import { Floating } from '../../../foundation/overlay/overlay.ts'
import { SolidArrowIcon } from '../../../icons/core/core-icons.ts'
import { Text } from '../texts/text.tsx'
import { useMenu } from '../menus/use-menu.ts'

interface LinkLabel {
  to: string
  text: string
}

export const Breadcrumb = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <nav aria-label="Breadcrumbs" className={clsx('breadcrumb', className)}>
    {children}
  </nav>
)

/** Even the last item has a separator, because the page itself follows it. */
export const BreadcrumbItem = ({ label }: { label: ReactNode }) => (
  <span className="breadcrumbItem">
    {label}
    <span className="breadcrumbSeparator">/</span>
  </span>
)

export const BreadcrumbItemLink = ({ label }: { label: LinkLabel }) => (
  <BreadcrumbItem label={<BreadcrumbLink {...label} />} />
)

const BreadcrumbLink = ({ to, text }: LinkLabel) => (
  <Link to={to} className="breadcrumbLink">
    <Text>{text}</Text>
  </Link>
)

interface BreadcrumbItemDropdownProps {
  label: LinkLabel
  dropdownContent: ReactNode
}

/** A link with a menu of similar pages. Choosing one closes the menu. */
export function BreadcrumbItemDropdown({ label, dropdownContent }: BreadcrumbItemDropdownProps) {
  const [isOpen, setIsOpen] = useState(false)
  const toggle = () => setIsOpen(!isOpen)
  // `whole` is attached to the element around the button and the panel, and also serves as the
  // panel's anchor.
  const { whole, panel, handleKey } = useMenu({ isOpen, toggle })
  // The panel is rendered only while the menu is open, so `toggle` on a click inside it always
  // closes the menu. The click reaches it by bubbling from the chosen entry, so an entry that
  // stops propagation would leave the menu open.
  const toggleMark = (
    <div ref={whole} className="breadcrumbToggle" onKeyDown={handleKey}>
      <button type="button" title={`More than ${label.text}`} aria-expanded={isOpen} onClick={toggle}>
        <SolidArrowIcon direction="down" />
      </button>
      {isOpen && (
        <Floating ref={panel} anchor={whole} onClick={toggle}>
          {dropdownContent}
        </Floating>
      )}
    </div>
  )
  // The toggle is part of the label, which places it between the link and the separator.
  return (
    <BreadcrumbItem
      label={
        <>
          <BreadcrumbLink {...label} />
          {toggleMark}
        </>
      }
    />
  )
}
