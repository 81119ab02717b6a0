import clsx from 'clsx'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import { SetupGameWizardSteps } from '../plan/setup-form.ts'
import type { Step } from '../plan/setup-form.ts'
import styles from './setup-wizard-panel.module.css'

const titles: Record<Step, () => string> = {
  GAME: () => t('onboarding.setupWizardGame.tab.title.gameSettings'),
  BUILD: () => t('onboarding.setupWizardGame.tab.title.buildSettings'),
  CHANNEL: () => t('onboarding.setupWizardGame.tab.title.channelSettings'),
  INTEGRATION: () => t('onboarding.setupWizardGame.tab.title.buildIntegrations'),
}

/** How far the member has come. */
const Header = ({ currentStep }: { currentStep: Step }) => (
  <ol className={styles.steps}>
    {SetupGameWizardSteps.map((step, at) => (
      <li
        key={step}
        className={clsx(at <= SetupGameWizardSteps.indexOf(currentStep) && styles.isReached)}
        aria-current={step === currentStep ? 'step' : undefined}
      >
        {titles[step]()}
      </li>
    ))}
  </ol>
)

const Content = ({ children }: { children: ReactNode }) => <div className={styles.content}>{children}</div>

interface FooterProps {
  isHideBack: boolean
  isDisabledNext: boolean
  isFinalStep: boolean
  onClickExit(): void
  onClickBack(): void
  onClickNext(): void
  onClickFinish(): void
}

const Footer = (props: FooterProps) => (
  <footer className={styles.footer}>
    <Button fixed buttonVariant="secondary" className={styles.exit} onClick={props.onClickExit}>
      {t('common.exit')}
    </Button>
    {!props.isHideBack && (
      <Button buttonVariant="text" onClick={props.onClickBack}>
        {t('common.back')}
      </Button>
    )}
    <Button
      fixed
      disabled={props.isDisabledNext}
      onClick={props.isFinalStep ? props.onClickFinish : props.onClickNext}
    >
      {props.isFinalStep ? t('common.finish') : t('common.next')}
    </Button>
  </footer>
)

export const SetupWizardPanel = { Header, Content, Footer }
