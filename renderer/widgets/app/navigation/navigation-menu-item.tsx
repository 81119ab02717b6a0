/*
 * Draws the entries of a navigation menu. NavigationMenuItem is a link that gets its active look
 * from the router, whereas NavigationSubMenuItem is a button whose owner passes isActive and acts
 * on the click.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { NavLink } from 'react-router'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import styles from './navigation-menu-item.module.css'

export const NavigationMenuItemShell = ({ children }: { children?: ReactNode }) => (
  <nav className={styles.shell}>{children}</nav>
)

/** Highlighted while the page's address matches its route. */
export const NavigationMenuItem = ({ to, textItem }: { to: string; textItem: ReactNode }) => (
  <NavLink
    to={to}
    className={({ isActive }) => clsx(styles.navigationMenuItemContainer, isActive && styles.active)}
  >
    {textItem}
  </NavLink>
)

interface NavigationSubMenuItemProps {
  onClick?(): void
  children?: ReactNode
  isActive?: boolean
  clickData?: string
}

/**
 * The attribute's name is a shared constant, so it is set through a computed key; React leaves the
 * attribute out when clickData is undefined. The owner's onClick gets no event.
 */
export const NavigationSubMenuItem = (props: NavigationSubMenuItemProps) => (
  <button
    type="button"
    aria-current={props.isActive}
    className={clsx(styles.navigationMenuItemContainer, styles.subItem, props.isActive && styles.active)}
    onClick={() => props.onClick?.()}
    {...{ [CLICK_DATA_ATTRIBUTE]: props.clickData }}
  >
    {props.children}
  </button>
)
