import styles from './typography.module.css'

/** P1 to P6 are sizes of body text, H2 to H6 of headings. Lower numbers are larger. */
export const TypographyStyles = {
  monospace: styles.monospace,
  regularP1: styles.regularP1,
  regularP2: styles.regularP2,
  regular14: styles.regular14,
  regularP3: styles.regularP3,
  regularP6: styles.regularP6,
  regularH6: styles.regularH6,
  regularH4: styles.regularH4,
  regularH2: styles.regularH2,
  regularH3: styles.regularH3,
  boldP1: styles.boldP1,
  boldP2: styles.boldP2,
  boldP3: styles.boldP3,
  boldP4: styles.boldP4,
  boldP6: styles.boldP6,
  boldH4: styles.boldH4,
  boldH3: styles.boldH3,
  boldH6: styles.boldH6,
}
