import { CodeIcon } from '../../icons/core/core-icons.ts'
import { PressButton, Spinner } from '../../widgets/screen/screen.ts'
import styles from './preview.module.css'

interface ArtifactCardProps {
  title: string
  isLoading: boolean
  onClick(): void
}

/** Stands for a web page within an answer, and opens its preview. */
export const ArtifactCard = ({ title, isLoading, onClick }: ArtifactCardProps) => (
  <PressButton className={styles.card} onClick={onClick}>
    {isLoading ? <Spinner size="sm" className="muted" /> : <CodeIcon size={16} />}
    {title}
  </PressButton>
)
