import styles from './launch-options.module.css'

/** A path, perhaps, for which no line has room. */
const LONG = 40

/** Launch arguments in several lines, which end between words only: a "-" alone would look like an argument. */
export const ArgumentText = ({ children = '' }: { children?: string }) =>
  children.split(/(\s+)/).map((part, at) => {
    const isWhole = part.trim() !== '' && part.length < LONG
    return isWhole ? (
      <span key={at} className={styles.wholeWord}>
        {part}
      </span>
    ) : (
      part
    )
  })
