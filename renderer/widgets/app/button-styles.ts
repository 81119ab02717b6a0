import styles from '../corelib/button.module.css'

/**
 * Classes for button elements that screens render themselves: always `button`, one of the variants, and at most one
 * size. Add `disabled` for a disabled button, or while a loader replaces the label.
 */
export const ButtonStyles = {
  seamless: styles.seamless,
  button: styles.button,
  link: styles.link,
  primary: styles.primary,
  secondary: styles.secondary,
  destructive: styles.destructive,
  small: styles.small,
  regular: styles.regular,
  large: styles.large,
  extraLarge: styles.extraLarge,
  disabled: styles.disabled,
  fullWidth: styles.fullWidth,
  fixed: styles.fixed,
}
