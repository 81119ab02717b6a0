import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { COMMON_FORMAT_TIMESTAMP, formatDate } from '../../foundation/dates/dates.ts'
import { t } from '../../texts/texts.ts'
import { EmptyState, InformationDialog } from '../../widgets/screen/screen.ts'
import { buildLabel } from '../face/describe-card.ts'
import styles from './dialogs.module.css'

interface ReleaseNotesDialogProps {
  installed: BuildComplete
  /** The build of the available update. */
  next: BuildComplete
  onClose(): void
}

/** Shows the release notes of the installed build and of the update side by side. */
export const ReleaseNotesDialog = ({ installed, next, onClose }: ReleaseNotesDialogProps) => (
  <InformationDialog
    titleDialog={t('AppComponent.build.releaseNotes')}
    onClose={onClose}
    bodyDialog={
      installed.release_notes || next.release_notes ? (
        <div className={styles.compared}>
          <Notes names={['Your version', 'Your build date']} build={installed} />
          <Notes names={['New version available', 'New build date']} build={next} />
        </div>
      ) : (
        <EmptyState title={t('AppComponent.build.releaseNote.noContent')} />
      )
    }
  />
)

interface NotesProps {
  names: readonly [version: string, date: string]
  build: BuildComplete
}

const Notes = ({ names: [version, date], build }: NotesProps) => (
  <section>
    <dl>
      <dt>{version}</dt>
      <dd>{buildLabel(build)}</dd>
      <dt>{date}</dt>
      <dd>{formatDate(build.created_at, COMMON_FORMAT_TIMESTAMP) || '-'}</dd>
    </dl>
    <p>{build.release_notes || '-'}</p>
  </section>
)
