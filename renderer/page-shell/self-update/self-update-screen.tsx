import clsx from 'clsx'
import type { ReactNode } from 'react'

import { formatShare } from '../../../shared/text/numbers.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { WarningCircleIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, Progress, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { Wordmark } from '../wordmark.tsx'
import type { HubUpdate } from './hub-update.ts'
import styles from './self-update.module.css'

const startYear = new Date().getFullYear()

interface SelfUpdateScreenProps {
  update: HubUpdate
  onTryAgain(): void
  onSkipUpdate(): void
}

export function SelfUpdateScreen({ update, onTryAgain, onSkipUpdate }: SelfUpdateScreenProps) {
  if (update.error) {
    return (
      <SelfUpdateShell
        more={
          <Button buttonVariant="secondary" buttonSize="small" onClick={onSkipUpdate}>
            {t('common.skipUpdate')}
          </Button>
        }
      >
        <WarningCircleIcon size={18} className={styles.failed} />
        <span role="alert">
          <RichText
            i18nKey="Comp.SelfUpdate.state.error"
            components={{
              2: <Button buttonVariant="link" className={styles.tryAgain} onClick={onTryAgain} />,
            }}
          />
        </span>
      </SelfUpdateShell>
    )
  }
  return <SelfUpdateShell fraction={update.fraction}>{describeProgress(update)}</SelfUpdateShell>
}

function describeProgress({ phase, fraction }: HubUpdate): ReactNode {
  switch (phase) {
    case 'unknown':
    case 'unsupported':
      return t('SelfUpdate.state.loading')
    case 'unchecked':
    case 'checking':
    case 'upToDate':
      return t('Page.SelfUpdate.state.checkingForUpdate')
    case 'available':
    case 'downloading':
    case 'downloaded':
      return (
        <>
          {t('Page.SelfUpdate.state.downloading')}
          {fraction === null ? <ThreeDotsLoading loadingSize="sm" /> : ` ${formatShare(fraction)} ...`}
        </>
      )
  }
}

interface ShellProps {
  /** The progress, shown by filling the window like a build card. */
  fraction?: number | null
  children: ReactNode
  more?: ReactNode
}

function SelfUpdateShell({ fraction = null, children, more }: ShellProps) {
  const look =
    UICustomizationHelper.getPageOverride(useUICustomization())['SelfUpdateComponents.OuterLayerStyles']
  return (
    <div className={clsx(styles.window, typeof look === 'string' && look)}>
      {fraction !== null && (
        <Progress percentage={fraction} className={styles.progress} fillClassName={styles.filled} />
      )}
      <main className={styles.body}>
        <h1 className={styles.wordmark}>
          <Wordmark />
        </h1>
        <p className={styles.state}>{children}</p>
        <div className={styles.more}>{more}</div>
      </main>
      <footer className={styles.foot}>{t('Comp.SelfUpdate.Copyright', { year: startYear })}</footer>
    </div>
  )
}
