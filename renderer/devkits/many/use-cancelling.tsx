import { useState } from 'react'

import { isSameDeploy } from '../../../shared/devkits/playstation/records.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import { nameOfDevkit } from './track-deploys.ts'
import type { ManyDeploys } from './use-many-deploys.ts'
import { YesOrNo } from './yes-or-no.tsx'

/** Asks the member before it cancels a deploy or those of a whole group. The component has to render `question`. */
export function useCancelling(
  { entries, cancel, cancelAll }: ManyDeploys,
  running: PS5InstallCommand | null,
  onCancelAll: () => void,
) {
  const { isBusy, run } = useTask()
  const [asked, setAsked] = useState<DeployPlace | 'all' | null>(null)

  /** Returns null once the deploy has ended, which closes the question. */
  function findQuestion() {
    if (!running || !asked) return null
    if (asked === 'all') {
      const deviceGroupName = running.deviceGroup?.name
      return deviceGroupName === undefined
        ? null
        : {
            title: t('InstallationView.dialog.cancelDeviceGroupDeploy.title'),
            text: t('InstallationView.dialog.cancelDeviceGroupDeploy.message', { deviceGroupName }),
            cancel() {
              onCancelAll()
              run(cancelAll)
            },
          }
    }
    if (!isSameDeploy(asked, running)) return null
    const entry = entries.find((other) => isSameDeploy(other, asked))
    const deviceName = entry ? nameOfDevkit(entry) : asked.hostName
    return {
      title: t('InstallationView.dialog.cancelDeviceDeploy.title'),
      text: t('InstallationView.dialog.cancelDeviceDeploy.message', { deviceName }),
      cancel: () => run(() => cancel(asked)),
    }
  }
  const question = findQuestion()
  if (asked && !question) setAsked(null)

  function answerYes(): void {
    setAsked(null)
    question?.cancel()
  }
  return {
    isCancelling: isBusy,
    askToCancel: () => setAsked(running),
    askToCancelAll: () => setAsked('all'),
    question: question && (
      <YesOrNo title={question.title} onYes={answerYes} onNo={() => setAsked(null)}>
        <p>{question.text}</p>
      </YesOrNo>
    ),
  }
}
