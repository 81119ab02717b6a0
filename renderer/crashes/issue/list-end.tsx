import type { HookError } from '../../foundation/backend/backend.ts'
import { t } from '../../texts/texts.ts'
import { Button, CommonError, EndOfList } from '../../widgets/screen/screen.ts'
import styles from './issue.module.css'

interface ListEndProps {
  list: {
    rows: readonly unknown[]
    hasNext: boolean
    error: HookError | null
    fetchNext(): void
  }
  /** The name of the listed data, for the error message. */
  label: string
}

/** Loads the next page when the member scrolls to the end. After an error, it shows a Retry button instead. */
export const ListEnd = ({ list, label }: ListEndProps) =>
  list.error ? (
    <div className={styles.failedPage} role="alert">
      <CommonError onlyMessage error={list.error.error} label={label} />
      <Button buttonVariant="link" buttonSize="small" onClick={list.fetchNext}>
        {t('common.retry')}
      </Button>
    </div>
  ) : (
    <EndOfList list={list} />
  )
