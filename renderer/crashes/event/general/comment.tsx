import { useState } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { isOvertaken, useBegun } from '../../../foundation/backend/backend.ts'
import { useUpdateCrashEvent } from '../../../page-shell/data/replies/events.ts'
import type { EventNames } from '../../../page-shell/data/replies/events.ts'
import { t } from '../../../texts/texts.ts'
import { Button, CommonError, TextArea } from '../../../widgets/screen/screen.ts'
import styles from './general.module.css'

/** The backend has understood and said no, so that another try would change nothing. */
const isFinal = (error: ExtendedFetchErrors) =>
  ExtendedFetchErrorsHelper.isHTTPError(error) && Math.floor(error.load.data.code / 100) === 4

interface CommentProps {
  asked: EventNames
  saved: string
  onSaved(comment: string): void
}

/** What the studio notes on this one crash. */
export function Comment({ asked, saved, onSaved }: CommentProps) {
  const [text, setText] = useState(saved)
  const [isEditing, setIsEditing] = useState(false)
  const { begun, noteRefusal } = useBegun({ comment: saved })
  const { mutate, isLoading, error: refusal } = useUpdateCrashEvent()
  const error = refusal?.error
  const isLocked = refusal !== null && (isFinal(refusal.error) || isOvertaken(refusal))

  const save = () =>
    mutate(
      { ...asked, begun, wanted: { comment: text } },
      { onSuccess: () => onSaved(text), onError: noteRefusal },
    )
  function cancel() {
    setText(saved)
    setIsEditing(false)
  }
  return (
    <div className={styles.comment}>
      <TextArea
        aria-label={t('generalTab.label.comment')}
        placeholder={t('generalTab.label.commentPlaceholder')}
        value={text}
        // What was typed can still be copied.
        readOnly={isLocked || isLoading}
        onFocus={() => setIsEditing(true)}
        onChange={({ target }) => setText(target.value)}
      />
      {error && (
        <span role="alert" className={styles.error}>
          {error.load.sign === 'ChangedMeanwhileError' ? (
            error.load.data.detail
          ) : (
            <CommonError onlyMessage error={error} label="Comment" />
          )}
        </span>
      )}
      <div className={styles.buttons}>
        {isEditing && (
          <>
            <Button
              buttonSize="small"
              isLoading={isLoading}
              disabled={text === saved || isLocked}
              onClick={() => void save()}
            >
              {t('common.save')}
            </Button>
            <Button
              buttonVariant="secondary"
              buttonSize="small"
              disabled={isLoading || isLocked}
              onClick={cancel}
            >
              {t('common.cancel')}
            </Button>
          </>
        )}
      </div>
    </div>
  )
}
