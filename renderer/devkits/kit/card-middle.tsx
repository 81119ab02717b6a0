/**
 * The middle of a build's card, for builds that run on devkits. Warnings are `Note`s, and the buttons that deploy and
 * start a build come from the card itself.
 */
import { use, useState } from 'react'
import type { ReactNode } from 'react'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { toReadableJson } from '../../foundation/logging/page-logger.ts'
import { Fill, MiddleButton, MiddleRoom, ButtonRow } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  InformationDialog,
  Note,
  ReadText,
  ThreeDotsLoading,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import { BusyLine } from './busy-line.tsx'
import styles from './card-middle.module.css'

/** Shown while something loads or is being stopped. */
export const CardWaits = () => (
  <span className={styles.muted}>
    <ThreeDotsLoading />
  </span>
)

export const CardLink = ({ children, onClick }: { children: ReactNode; onClick(): void }) => (
  <button type="button" className={styles.link} onClick={onClick}>
    {children}
  </button>
)

export const OtherDevkitsButton = ({ onClick }: { onClick(): void }) => (
  <CardLink onClick={onClick}>{t('GameInstallation.PS5.otherDevkitsButton')}</CardLink>
)

interface NextStepProps {
  /** What prevents the deploy. */
  warning: ReactNode
  /** The label of the button that solves the problem. */
  action: ReactNode
  onClick(): void
  isBusy?: boolean
  /** Links to alternatives. */
  children?: ReactNode
}

/** Shows why a build cannot be deployed, with a button that solves the problem. A small card shows only the button. */
export const NextStep = ({ warning, action, onClick, isBusy, children }: NextStepProps) => (
  <>
    {!use(MiddleRoom).isSmall && <Note type="warning">{warning}</Note>}
    <ButtonRow>
      <MiddleButton isBusy={isBusy} onClick={onClick}>
        {action}
      </MiddleButton>
      {children && <span className={styles.beside}>{children}</span>}
    </ButtonRow>
  </>
)

interface SharedRoomProps {
  /** Something else is shown above, so there is less room. */
  isShared: boolean
  children: ReactNode
}

export function SharedRoom({ isShared, children }: SharedRoomProps) {
  const room = use(MiddleRoom)
  return <MiddleRoom value={{ ...room, isSmall: room.isSmall || isShared }}>{children}</MiddleRoom>
}

interface ActsProps<Act> {
  /** From top to bottom. */
  acts: readonly Act[]
  draw(act: Act): ReactNode
}

export const Acts = <Act extends { t: string }>({ acts, draw }: ActsProps<Act>) =>
  acts.map((act, place) => (
    <SharedRoom key={act.t} isShared={place > 0}>
      {draw(act)}
    </SharedRoom>
  ))

interface DeployNoticeProps {
  /** For example "Deploying 10.0.4.21". */
  children: ReactNode
  /** The build waits for another install. */
  isQueued?: boolean
  /** How much has arrived. Undefined if the tools do not report it. */
  percent?: number | undefined
}

export function DeployNotice({ children, isQueued = false, percent }: DeployNoticeProps) {
  if (percent !== undefined) {
    return (
      <ButtonRow>
        <span className={styles.strong}>{children}</span>
        <span className={styles.muted}>{Math.floor(percent)}%</span>
        <Fill line={percent / 100} />
      </ButtonRow>
    )
  }
  const state = isQueued ? (
    t('GameInstallation.PS5.inQueueNotice')
  ) : (
    <>
      {t('GameInstallation.PS5.deployingSubtext')} <ThreeDotsLoading loadingSize="sm" />
      <BusyLine />
    </>
  )
  return (
    <ButtonRow>
      <TwoLines isValue second={state}>
        {children}
      </TwoLines>
    </ButtonRow>
  )
}

interface DevkitFailureProps {
  title: ReactNode
  failure: ErrorRecord
  /** Links to alternatives. */
  children?: ReactNode
}

/** Opens everything that a tool has printed about its failure. */
function ShowError({ failure }: { failure: ErrorRecord }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <CardLink onClick={() => setIsOpen(true)}>{t('GameInstallation.PS5.showError')}</CardLink>
      {isOpen && (
        <InformationDialog
          titleDialog="Error devkit"
          bodyDialog={
            <ReadText label="Error devkit" isCode>
              {toReadableJson(failure.load.data)}
            </ReadText>
          }
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}

/** Shows that a tool has failed, with a link to its whole output. */
export function DevkitFailure({ title, failure, children }: DevkitFailureProps) {
  const { isSmall } = use(MiddleRoom)
  const what = (
    <>
      <span className={styles.whole}>
        <Note type="error">{title}</Note>
      </span>
      <span className={styles.sign}>{failure.load.sign}</span>
    </>
  )
  return (
    <>
      {!isSmall && what}
      <ButtonRow>
        {isSmall && what}
        <ShowError failure={failure} />
        {children && <span className={styles.beside}>{children}</span>}
      </ButtonRow>
    </>
  )
}

/** Shown if the tools are installed but fail to list the devices. */
export const NothingListed = ({ title, failure }: Pick<DevkitFailureProps, 'title' | 'failure'>) => (
  <>
    <Note type="warning">{title}</Note>
    <ShowError failure={failure} />
  </>
)

interface StateRowProps {
  children: ReactNode
  second?: ReactNode
  /** A button for the next step. */
  action?: ReactNode
}

/** Shows the state of a build in one or two lines. */
export const StateRow = ({ children, second, action }: StateRowProps) => (
  <ButtonRow>
    <div className={styles.fill}>
      <TwoLines isValue second={second}>
        {children}
      </TwoLines>
    </div>
    {action}
  </ButtonRow>
)

interface GameRunsProps {
  /** For example "Playing 10.0.4.21". */
  children: ReactNode
  second?: ReactNode
  /** The button that stops the game. */
  stop?: ReactNode
}

export const GameRuns = ({ children, second, stop }: GameRunsProps) => (
  <StateRow second={second} action={stop}>
    <span className={styles.running}>{children}</span>
  </StateRow>
)

/** For example "Stopping 10.0.4.21". */
export const GameStops = ({ children }: { children: ReactNode }) => (
  <ButtonRow>
    <span className={styles.strong}>{children}</span>
    <ThreeDotsLoading loadingSize="sm" />
  </ButtonRow>
)

interface RunningNoticeProps {
  target: string
  /** Another build of the same game is running. */
  isOther?: boolean
  /** Undefined if the game cannot be stopped from here. */
  onKill?(): void
}

export const RunningNotice = ({ target, isOther = false, onKill }: RunningNoticeProps) => (
  <GameRuns
    second={t('GameInstallation.PS5.currentBuildIsRunningTarget', { target })}
    stop={
      onKill && (
        <Button buttonVariant={ButtonVariant.secondary} buttonSize={ButtonSize.small} onClick={onKill}>
          {t('GameInstallation.PS5.')}
        </Button>
      )
    }
  >
    {isOther
      ? t('GameInstallation.PS5.otherBuildIsRunning')
      : t('GameInstallation.PS5.currentBuildIsRunning')}
  </GameRuns>
)
