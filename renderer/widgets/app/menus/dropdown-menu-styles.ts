/*
 * Gives the menu's class names grouped, readable keys, so that screens can style a menu without
 * importing its style sheet.
 */
import styles from './dropdown-menu.module.css'

export const DropdownStyles = {
  postition: {
    vertical: { top: styles.top, bottom: styles.bottom },
    horizontal: { left: styles.left, right: styles.right },
  },
  widthStretch: styles.fullStretch,
  fitContent: styles.fitContent,
}

export const DropdownItemStyles = {
  clickable: styles.clickable,
  disabled: styles.textDisabled,
  /** For the last entry, with a line above it. */
  destructive: styles.destructive,
  width150: styles.width150,
}

/**
 * `active` is the class that the default action button carries while its menu is open.
 */
export const DropdownToggleStyles = { active: styles.active, actionButton: styles.actionButton }
