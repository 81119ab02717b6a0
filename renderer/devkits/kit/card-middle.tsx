/**
 * What stands in the middle of a build's card while the build belongs on a devkit. Warnings are `Note`s, and the buttons
 * that send and start a build come from the card itself.
 */
import type { ReactNode } from 'react'

import { MiddleButton, Row } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  Note,
  ThreeDotsLoading,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import styles from './card-middle.module.css'

export const CardLink = ({ children, onClick }: { children: ReactNode; onClick(): void }) => (
  <button type="button" className={styles.link} onClick={onClick}>
    {children}
  </button>
)

export const OtherDevkitsLink = ({ onClick }: { onClick(): void }) => (
  <CardLink onClick={onClick}>{t('GameInstallation.PS5.otherDevkitsButton')}</CardLink>
)

interface NextStepProps {
  /** What is missing. */
  warning: ReactNode
  /** On the button that helps. */
  action: ReactNode
  onClick(): void
  isBusy?: boolean
  /** Other ways, as links. */
  children?: ReactNode
}

/** What keeps a build from its devkit, and the button that mends it. */
export const NextStep = ({ warning, action, onClick, isBusy, children }: NextStepProps) => (
  <>
    <Note type="warning">{warning}</Note>
    <Row>
      <MiddleButton isBusy={isBusy} onClick={onClick}>
        {action}
      </MiddleButton>
      {children && <span>{children}</span>}
    </Row>
  </>
)

interface DeployNoticeProps {
  /** "Deploying 10.0.4.21" */
  children: ReactNode
  /** It waits for another install. */
  isQueued?: boolean
}

export const DeployNotice = ({ children, isQueued = false }: DeployNoticeProps) => (
  <Row>
    <TwoLines
      second={
        isQueued ? (
          t('GameInstallation.PS5.inQueueNotice')
        ) : (
          <>
            {t('GameInstallation.PS5.deployingSubtext')} <ThreeDotsLoading loadingSize="sm" />
          </>
        )
      }
    >
      {children}
    </TwoLines>
  </Row>
)

interface RunningNoticeProps {
  target: string
  /** Without it the game cannot be stopped from here. */
  onKill?(): void
}

export const RunningNotice = ({ target, onKill }: RunningNoticeProps) => (
  <Row>
    <div className={styles.fill}>
      <TwoLines second={t('GameInstallation.PS5.currentBuildIsRunningTarget', { target })}>
        <span className={styles.running}>{t('GameInstallation.PS5.currentBuildIsRunning')}</span>
      </TwoLines>
    </div>
    {onKill && (
      <Button buttonVariant={ButtonVariant.secondary} buttonSize={ButtonSize.small} onClick={onKill}>
        {t('GameInstallation.PS5.')}
      </Button>
    )}
  </Row>
)
