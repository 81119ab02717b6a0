import { useRef, useState } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { isOvertaken, useBegun } from '../../../foundation/backend/backend.ts'
import { useUpdateCrashEvent } from '../../../page-shell/data/replies/events.ts'
import type { EventNames } from '../../../page-shell/data/replies/events.ts'
import { t } from '../../../texts/texts.ts'
import { Button, CommonError, TextArea } from '../../../widgets/screen/screen.ts'
import styles from './general.module.css'

/** A 4xx response: the backend rejects the comment, so retrying is pointless. */
const isFinal = (error: ExtendedFetchErrors) =>
  ExtendedFetchErrorsHelper.isHTTPError(error) && Math.floor(error.load.data.code / 100) === 4

interface CommentProps {
  asked: EventNames
  saved: string
  onSaved(comment: string): void
}

/** The studio's comment on this crash. */
export function Comment({ asked, saved, onSaved }: CommentProps) {
  const [text, setText] = useState(saved)
  const [isEditing, setIsEditing] = useState(false)
  const { begun, begin, noteRefusal } = useBegun({ comment: saved })
  const isChanged = text !== begun.comment
  const [read, setRead] = useState(saved)
  if (read !== saved) {
    setRead(saved)
    // A newer comment doesn't replace text that the member is typing. They are warned when they save.
    if (!isChanged) {
      begin({ comment: saved })
      setText(saved)
    }
  }
  const { mutate, isLoading, error: refusal } = useUpdateCrashEvent()
  const error = refusal?.error
  // If saving was refused, `begun` holds the newest comment.
  const newest = error?.load.sign === 'ChangedMeanwhileError' ? begun.comment : saved
  const isLocked = refusal !== null && (isFinal(refusal.error) || isOvertaken(refusal))

  const field = useRef<HTMLTextAreaElement>(null)
  const buttons = useRef<HTMLDivElement>(null)
  function end(comment: string) {
    // The buttons disappear. Move the focus to the text field, so that keyboard users don't lose their place.
    if (buttons.current?.contains(document.activeElement)) field.current?.focus()
    begin({ comment })
    setText(comment)
    setIsEditing(false)
  }
  const save = () =>
    mutate(
      { ...asked, begun, wanted: { comment: text } },
      {
        onSuccess() {
          end(text)
          onSaved(text)
        },
        onError: noteRefusal,
      },
    )
  return (
    <div className={styles.comment}>
      <TextArea
        ref={field}
        aria-label={t('generalTab.label.comment')}
        placeholder={t('generalTab.label.commentPlaceholder')}
        value={text}
        // Read-only instead of disabled, so that the text can still be copied.
        readOnly={isLocked || isLoading}
        onFocus={() => setIsEditing(true)}
        onChange={({ target }) => {
          setText(target.value)
          setIsEditing(true)
        }}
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
      <div ref={buttons} className={styles.buttons}>
        {isEditing && (
          <>
            <Button
              buttonSize="small"
              isLoading={isLoading}
              disabled={!isChanged || isLocked}
              onClick={() => void save()}
            >
              {t('common.save')}
            </Button>
            <Button
              buttonVariant="secondary"
              buttonSize="small"
              disabled={isLoading || isLocked}
              onClick={() => end(newest)}
            >
              {t('common.cancel')}
            </Button>
          </>
        )}
      </div>
    </div>
  )
}
