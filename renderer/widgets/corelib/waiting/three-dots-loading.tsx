import clsx from 'clsx'
import type { ComponentProps } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import styles from './three-dots-loading.module.css'

export const LoadingSize = Enum('sm', 'md')
export type LoadingSize = NameOf<typeof LoadingSize>

interface ThreeDotsLoadingProps extends ComponentProps<'span'> {
  loadingSize?: LoadingSize
  /** For the row of dots. All other props are passed to each dot. */
  className?: string
}

/** The loading indicator that the whole page uses. */
export function ThreeDotsLoading({ loadingSize = 'md', className, ...dotProps }: ThreeDotsLoadingProps) {
  const isSmall = loadingSize === LoadingSize.sm
  return (
    <span className={clsx(styles.dots, isSmall && styles.sm, className)} role="img" aria-label="Loading">
      {[0, 1, 2].map((dot) => (
        <span key={dot} {...dotProps} className={styles.dot} />
      ))}
    </span>
  )
}
