import { useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import { Button, ReadText, TextArea } from '../../widgets/screen/screen.ts'
import { useDraft } from './drafts.ts'
import styles from './manage.module.css'

interface TextEditorProps {
  /** Under which the unsaved text is kept. */
  draftId: string
  /** Of its section. */
  title: string
  label: string
  /** Null when there was never one: then even an empty text is another one. */
  saved: string | null
  /** Arguments rather than sentences. */
  isCode?: boolean
  isEditing: boolean
  /** Something of the build is being saved: nothing else can be. */
  isBusy: boolean
  onEdit(isEditing: boolean): void
  /** Gets what the member has seen as saved, too. Ends when that has been read again. Whether it worked. */
  onSave(text: { begun: string; wanted: string }): Promise<boolean>
}

const SAVED_MEANWHILE = 'A colleague has saved this meanwhile:'

/** A text that is only read until the member wants to change it. One that could not be saved stays to be tried again. */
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
    // At once: by the end, the member may be editing another build.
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
