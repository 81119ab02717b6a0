/*
 * Maps style names to their classes; the keys are the values `typographyStyle` accepts.
 */
import styles from './typography.module.css'

export const TypographyStyles = {
  monospace: styles.monospace,
  roboto: styles.roboto,
  bold: styles.bold,
  h1: styles.h1,
  h2: styles.h2,
  h3: styles.h3,
  h4: styles.h4,
  p1: styles.p1,
  p2: styles.p2,
  p3: styles.p3,
  p4: styles.p4,
}
