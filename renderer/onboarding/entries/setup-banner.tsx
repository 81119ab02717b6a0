import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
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
import { describeEntryFailure } from '../entry-failure.ts'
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
      {isPuttingOff && <SetupGameLaterDialog namespace={namespace} />}
    </>
  )
}

/** Closes together with the banner. */
function SetupGameLaterDialog({ namespace }: { namespace: string }) {
  const { addOnboardingState, refetch, isLoading } = useOnboardingInfo({ namespace })
  const { isBusy, run } = useTask()
  const notify = useNotify()

  async function putOff(): Promise<void> {
    const added = await addOnboardingState({ stateName: 'SETUP_GAME_START', isSkipped: true })
    if (isLeft(added)) notify.warn(describeEntryFailure(added.left))
    else await refetch()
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
