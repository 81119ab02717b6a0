/*
 * Offers a checkbox each for warnings and errors, labelled with its count. The component holds no
 * state: selection and counts come from the parent, and a click only reports the kind through
 * `toggleFilter`.
 */
import { RichText, t } from '../../../texts/texts.ts'
import { Checkbox } from '../choices/checkbox.tsx'
import { LOG_FILTER } from './filter-log.ts'
import type { LogFilterKind } from './filter-log.ts'
import styles from './log-filter.module.css'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

interface LogFilterProps {
  /** The selected kinds. */
  logFilter: readonly LogFilterKind[]
  /**
   * Gets the kind that was clicked, not its new state. The caller has to add or remove it.
   */
  toggleFilter(kind: LogFilterKind): void
  /**
   * Zero disables the checkbox, even if its kind is selected at that moment.
   */
  totalWarning: number
  totalError: number
  /**
   * Disables both checkboxes, whatever the counts are, and adds the loading dots.
   */
  isLoading?: boolean
}

export function LogFilter(props: LogFilterProps) {
  const { logFilter, toggleFilter, totalWarning, totalError, isLoading = false } = props
  return (
    <div className={styles.logFilter}>
      {t('buildLogPage.show')}
      <Checkbox
        label={<RichText i18nKey="buildLogPage.filter.warning" values={{ totalWarning }} />}
        checked={logFilter.includes(LOG_FILTER.warning)}
        disabled={isLoading || totalWarning === 0}
        onChange={() => toggleFilter(LOG_FILTER.warning)}
      />
      <Checkbox
        label={<RichText i18nKey="buildLogPage.filter.error" values={{ totalError }} />}
        checked={logFilter.includes(LOG_FILTER.error)}
        disabled={isLoading || totalError === 0}
        onChange={() => toggleFilter(LOG_FILTER.error)}
      />
      {isLoading && <ThreeDotsLoading loadingSize="sm" />}
    </div>
  )
}
