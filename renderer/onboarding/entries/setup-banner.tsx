import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  SingleBanner,
} from '../../widgets/screen/screen.ts'
import { useNotifyOfFailure } from '../entry-failure.ts'
import { waitForEntry } from '../wait-for-entry.ts'
import styles from './setup-banner.module.css'
import { useUnfinishedSetupGame } from './use-unfinished-setup-game.ts'

/** Invites members to set up a game. Members who close it are told where to find the set-up later. */
export function SetupBanner({ namespace }: { namespace: string }) {
  const { isNeedShowSetupGameBanner: isInvited, isLoading } = useOnboardingInfo({ namespace })
  const setup = useUnfinishedSetupGame({ namespace })
  const [isPuttingOff, setIsPuttingOff] = useState(false)
  if (!isInvited) return null
  return (
    <>
      <SingleBanner bannerType="info" onRemoveBanner={() => setIsPuttingOff(true)}>
        <span className={styles.invitation}>
          {t('setupWizardBanner.text')}
          <Button
            buttonVariant="secondary"
            buttonSize="small"
            isLoading={isLoading || setup.isLoading}
            onClick={setup.onClickSetup}
          >
            {t('setupWizardBanner.button.setUpMyGame')}
          </Button>
        </span>
      </SingleBanner>
      {isPuttingOff && <SetupGameLaterDialog namespace={namespace} onClose={() => setIsPuttingOff(false)} />}
    </>
  )
}

interface SetupGameLaterProps {
  namespace: string
  onClose(): void
}

/** Closes also if the journal refuses the entry or does not answer, since it has no other button. */
function SetupGameLaterDialog({ namespace, onClose }: SetupGameLaterProps) {
  const { addOnboardingState, refetch, isLoading } = useOnboardingInfo({ namespace })
  const { isBusy, run } = useTask()
  const notifyOfFailure = useNotifyOfFailure()

  async function putOff(): Promise<void> {
    const entry = addOnboardingState({ stateName: 'SETUP_GAME_START', isSkipped: true })
    void entry.then(notifyOfFailure)
    await waitForEntry(entry.finally(refetch))
    onClose()
  }
  return (
    <Dialog
      dialogHeader={<DialogHeader title={t('setupGameLater.title')} withLineSeparator={false} />}
      dialogBody={<DialogBody>{t('setupGameLater.description')}</DialogBody>}
      dialogFooter={
        <DialogFooter>
          <Button buttonVariant="secondary" isLoading={isLoading || isBusy} onClick={() => run(putOff)}>
            {t('setupGameLater.button.gotIt')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
