import styles from '../corelib/button.module.css'

/**
 * Looks for the screens' own button elements: `button` always, one of the variants, at most one size. `disabled`
 * goes with the element's own state, or stands alone while the label is a loader.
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
