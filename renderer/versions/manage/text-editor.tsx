import { useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import { Button, ReadText, TextArea } from '../../widgets/screen/screen.ts'
import { useDraft } from './drafts.ts'
import styles from './manage.module.css'

interface TextEditorProps {
  /** The key of the unsaved text in `useDraft`. */
  draftId: string
  /** The title of the section. */
  title: string
  label: string
  /** Null when nothing was ever saved. Then even an empty text can be saved. */
  saved: string | null
  /** Uses a monospaced font. */
  isCode?: boolean
  isEditing: boolean
  /** True while any change of the build is being saved. */
  isBusy: boolean
  onEdit(isEditing: boolean): void
  /**
   * `begun` is the saved text that the member has seen. Resolves after the build was read again: true if the text was
   * saved.
   */
  onSave(text: { begun: string; wanted: string }): Promise<boolean>
}

const SAVED_MEANWHILE = 'Saved by a colleague in the meantime:'

/** Shows the text, with a button to edit it. A text that could not be saved stays, so that the member can try again. */
export function TextEditor(props: TextEditorProps) {
  const { draftId, title, label, saved, isCode = false, isEditing, isBusy, onEdit, onSave } = props
  const { draft, setDraft, dropDraft } = useDraft(draftId)
  const { isBusy: isSaving, run } = useTask()
  const known = saved ?? ''
  const text = draft?.text ?? known
  const theirs = draft !== null && draft.begun !== known && draft.text !== known && (
    <div className={styles.contested}>
      <p className={styles.label}>{SAVED_MEANWHILE}</p>
      <ReadText label={SAVED_MEANWHILE} isCode={isCode}>
        {known}
      </ReadText>
    </div>
  )

  async function save() {
    // Closed before saving: by the time it ends, the member may be editing another build.
    onEdit(false)
    if (await onSave({ begun: known, wanted: text })) dropDraft()
  }
  function cancel() {
    dropDraft()
    onEdit(false)
  }
  if (!isEditing && !isSaving) {
    return (
      <div className="hollowArea">
        <p className={styles.label}>{label}</p>
        <ReadText label={label} isCode={isCode}>
          {text}
        </ReadText>
        {theirs}
        <div className={styles.buttons}>
          <Button
            fixed
            buttonSize="large"
            spokenName={`${t('common.edit')} ${title}`}
            onClick={() => onEdit(true)}
          >
            {t('common.edit')}
          </Button>
        </div>
      </div>
    )
  }
  return (
    <div>
      <TextArea
        autoFocus
        textAreaLabel={label}
        className={isCode ? styles.code : undefined}
        disabled={isSaving}
        value={text}
        onChange={({ target }) => setDraft({ text: target.value, begun: draft?.begun ?? known })}
      />
      {theirs}
      <div className={styles.buttons}>
        <Button
          fixed
          buttonSize="large"
          isLoading={isSaving}
          disabled={isBusy || text === saved}
          onClick={() => run(save)}
        >
          {t('common.save')}
        </Button>
        <Button fixed buttonVariant="secondary" buttonSize="large" disabled={isSaving} onClick={cancel}>
          {t('common.cancel')}
        </Button>
      </div>
    </div>
  )
}
