import type { ReactNode } from 'react'

import { buildSettings } from '../../../shared/build-settings.ts'
import { useDialogTitleId } from '../../foundation/overlay/overlay.ts'
import { DOCUMENTATION_LINK } from '../../foundation/vocabulary/constants.ts'
import { CloseIcon } from '../../icons/app/app-icons.ts'
import { BookIcon, UserGroupIcon } from '../../icons/core/core-icons.ts'
import { Wordmark } from '../../page-shell/wordmark.tsx'
import { t } from '../../texts/texts.ts'
import { Button, Dialog, DialogBody } from '../../widgets/screen/screen.ts'
import styles from './onboarding-welcome-dialog.module.css'
import { QuarkfallPicture, SetupPicture, TourPicture } from './welcome-pictures.tsx'

interface OnboardingWelcomeDialogProps {
  onStartQuickTour(): void
  isLoading: boolean
  /** Without it, the dialog closes only when the tour starts. */
  onClose?: (() => void) | undefined
}

export const OnboardingWelcomeDialog = ({
  onStartQuickTour,
  isLoading,
  onClose,
}: OnboardingWelcomeDialogProps) => (
  <Dialog
    className={styles.dialog}
    {...(onClose && { onDismiss: onClose })}
    dialogBody={
      <DialogBody className={styles.body}>
        <Wordmark className={styles.wordmark} />
        {onClose && (
          <Button
            buttonVariant="text"
            icon={<CloseIcon size={20} />}
            title={t('common.close')}
            className={styles.close}
            onClick={onClose}
          />
        )}
        <Heading />
        <p className={styles.lead}>{t('onboarding.welcome.description.hereAreThingsTo')}</p>
        <Cards />
        <Button buttonSize="large" isLoading={isLoading} className={styles.start} onClick={onStartQuickTour}>
          {t('Onboarding.welcome.button.startQuickTour')}
        </Button>
        <Resources />
      </DialogBody>
    }
  />
)

const Heading = () => <h2 id={useDialogTitleId()}>{t('onboarding.welcome.letsGetStarted')}</h2>

const Cards = () => (
  <div className={styles.cards}>
    <Card picture={<TourPicture />} title={t('onboarding.welcome.card.startQuickTour.title')}>
      {t('onboarding.welcome.card.startQuickTour.description')}
    </Card>
    <Card picture={<QuarkfallPicture />} title={t('onboarding.welcome.card.quarkfall.title')}>
      {t('onboarding.welcome.card.quarkfall.description')}
    </Card>
    <Card picture={<SetupPicture />} title={t('onboarding.welcome.card.setupYourGame.title')}>
      {t('onboarding.welcome.card.setupYourGame.description')}
    </Card>
  </div>
)

const Card = ({ picture, title, children }: { picture: ReactNode; title: string; children: ReactNode }) => (
  <article>
    {picture}
    <h3>{title}</h3>
    <p>{children}</p>
  </article>
)

/** Links without an address in this build are left out. */
const Resources = () => (
  <footer className={styles.resources}>
    {t('onboarding.welcome.forMoreResources')}
    {DOCUMENTATION_LINK.landingPage && (
      <Button
        buttonVariant="link"
        buttonSize="small"
        icon={<BookIcon size={14} />}
        href={DOCUMENTATION_LINK.landingPage}
        target="_blank"
      >
        {t('onboarding.welcome.visitOurDocumentationPortal')}
      </Button>
    )}
    {buildSettings.links.discord && (
      <Button
        buttonVariant="link"
        buttonSize="small"
        icon={<UserGroupIcon size={14} />}
        href={buildSettings.links.discord}
        target="_blank"
      >
        {t('onboarding.welcome.joinOurDiscord')}
      </Button>
    )}
  </footer>
)
