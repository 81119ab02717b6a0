import { CheckIcon, CloseIcon } from '../icons/app/app-icons.ts'
import { Badge, BadgeStyles, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import type { PlaytestLaunchStateTag, StepState } from './launch-state.ts'
import styles from './playtest-launcher.module.css'

const WORDS: Record<PlaytestLaunchStateTag, string> = {
  notStarted: 'Not Run Yet',
  executing: 'Running',
  finished: 'Finished',
  crashed: 'Crashed',
  aborted: 'Aborted',
}

interface StepLabelProps extends Pick<StepState, 't' | 'exitCode'> {
  label: string
}

export function StepLabel({ label, t, exitCode }: StepLabelProps) {
  const text = `${label} - ${WORDS[t]}`
  return (
    <span className={styles.step}>
      <span className={styles.mark}>
        <Mark t={t} isGood={exitCode === 0} />
      </span>
      <span title={text}>{text}</span>
      {exitCode !== undefined && (
        <Badge className={exitCode === 0 ? BadgeStyles.green : BadgeStyles.red}>
          {`exit code: ${exitCode ?? 'none'}`}
        </Badge>
      )}
    </span>
  )
}

function Mark({ t, isGood }: { t: PlaytestLaunchStateTag; isGood: boolean }) {
  if (t === 'notStarted') return null
  if (t === 'executing') return <ThreeDotsLoading loadingSize="sm" />
  if (t === 'finished' && isGood) return <CheckIcon size={16} className={styles.passed} />
  return <CloseIcon size={16} className={styles.failed} />
}
