import { useState } from 'react'

import { isSameDeploy } from '../../../shared/devkits/playstation/records.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import { nameOfDevkit } from './track-deploys.ts'
import type { ManyDeploys } from './use-many-deploys.ts'
import { YesOrNo } from './yes-or-no.tsx'

/** Asks before a deploy is cancelled, or a whole group's. The question is to be drawn. */
export function useCancelling(
  { entries, cancel, cancelAll }: ManyDeploys,
  running: PS5InstallCommand | null,
  onCancelAll: () => void,
) {
  const { isBusy, run } = useTask()
  const [asked, setAsked] = useState<DeployPlace | 'all' | null>(null)
  const group = running?.deviceGroup
  const onNo = () => setAsked(null)
  // Once the deploy has ended, or the next devkit has its turn, there is nothing left to answer.
  const isOvertaken = asked === 'all' ? !group : asked && !(running && isSameDeploy(asked, running))
  if (isOvertaken) setAsked(null)

  let question = null
  if (asked === 'all' && group) {
    question = (
      <YesOrNo
        title={t('InstallationView.dialog.cancelDeviceGroupDeploy.title')}
        onYes={() => {
          setAsked(null)
          onCancelAll()
          run(cancelAll)
        }}
        onNo={onNo}
      >
        <p>{t('InstallationView.dialog.cancelDeviceGroupDeploy.message', { deviceGroupName: group.name })}</p>
      </YesOrNo>
    )
  } else if (asked && asked !== 'all' && !isOvertaken) {
    const entry = entries.find((other) => isSameDeploy(other, asked))
    question = (
      <YesOrNo
        title={t('InstallationView.dialog.cancelDeviceDeploy.title')}
        onYes={() => {
          setAsked(null)
          run(() => cancel(asked))
        }}
        onNo={onNo}
      >
        <p>
          {t('InstallationView.dialog.cancelDeviceDeploy.message', {
            deviceName: entry ? nameOfDevkit(entry) : asked.hostName,
          })}
        </p>
      </YesOrNo>
    )
  }
  return {
    isCancelling: isBusy,
    askToCancel: () => setAsked(running),
    askToCancelAll: () => setAsked('all'),
    question,
  }
}
