import styles from './launch-options.module.css'

/** Longer words, such as paths, may not fit on one line and can break anywhere. */
const LONG = 40

/**
 * Wraps launch arguments only between words. Otherwise a line could end with a lone "-", which looks like an argument.
 */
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
