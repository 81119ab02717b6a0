import { useEffect, useEffectEvent, useState } from 'react'
import type { ReactNode } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import {
  DefaultDevkitCtaTip,
  LaunchArgumentTipV2,
  MiddleButton,
  PlaystationDeployButtonMultipleDevice,
  ButtonRow,
} from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Note } from '../../widgets/screen/screen.ts'
import { Acts, CardWaits, DeployNotice, DevkitFailure, RunningNotice } from '../kit/card-middle.tsx'
import type { Deploy } from '../kit/deploys.ts'
import { NoDevkit, NoPackage, useTurnOn } from '../playstation/card-steps.tsx'
import { findDefaultConsole, findDevkitOf } from '../playstation/devkits.ts'
import { useCardBuildThere } from '../playstation/use-console-build.ts'
import { ps5Console, usePS5Deploys } from '../ps5/console.ts'
import { describeManyCard } from './card-face.ts'
import type { ManyAct } from './card-face.ts'
import { DeployProgress } from './deploy-progress.tsx'
import { DeployToDialog } from './deploy-to-dialog.tsx'
import { DeploymentProgressDialog } from './progress-dialog.tsx'
import { nameOfTarget } from './targets.ts'
import type { Target } from './targets.ts'
import { isUnderWay } from './track-deploys.ts'
import { useCancelling } from './use-cancelling.tsx'
import { useDefaultTarget } from './use-default-target.ts'
import { useFindNow } from './use-find-now.ts'
import { useManyDeploys } from './use-many-deploys.ts'
import type { ManyDeploys } from './use-many-deploys.ts'

interface ManyDevicesCardProps extends DevkitPartProps {
  track: Track
  channel: ChannelDetail
}

function stageOf(first: Deploy<unknown> | undefined) {
  if (!first) return 'none'
  return first.isQueued ? 'waits' : 'runs'
}

function useCardDialog(trackId: string) {
  const [opened, setOpened] = useState<'target' | { detailsOf: string } | null>(null)
  const close = () => setOpened(null)
  const hasDetails = opened !== null && opened !== 'target'
  // The details of another track's deploy close as soon as that deploy has ended.
  if (hasDetails && opened.detailsOf !== trackId) close()
  return {
    isChoosingTarget: opened === 'target',
    hasDetails,
    chooseTarget: () => setOpened('target'),
    showDetails: () => setOpened({ detailsOf: trackId }),
    close,
  }
}

/** Clears the list of the card's deploys once all have ended. */
function useForgetEnded({ entries, forget }: ManyDeploys, { isKept }: { isKept: boolean }): void {
  const isOver = !isKept && entries.length > 0 && !entries.some(isUnderWay)
  const forgetNow = useEffectEvent(() => void forget())
  useEffect(() => {
    if (isOver) forgetNow()
  }, [isOver])
}

/** Shown in the card of a PS5 build in a channel, where builds can go to several devkits at once. */
export function ManyDevicesCard({ installation, launchArguments, track, channel }: ManyDevicesCardProps) {
  const standard = useDefaultTarget(track)
  const build = useCardBuildThere(ps5Console, installation, (devkits) => {
    if (!standard) return findDefaultConsole(devkits)
    return standard.type === 'device' ? findDevkitOf(standard.device, devkits) : undefined
  })
  const { devkits, folder } = build
  const [first] = usePS5Deploys(folder)
  const running = first && !first.isQueued ? first.command : null
  const group = first?.command.deviceGroup
  // The deploy may have been started from another track with the same build.
  const trackId = first?.command.additionalData.trackId ?? track.id
  const deploys = useManyDeploys({ devkits, installation, track, channel, trackId })
  const { entries } = deploys
  const dialog = useCardDialog(trackId)
  const { isCancelling, askToCancel, askToCancelAll, question } = useCancelling(
    deploys,
    running,
    dialog.close,
  )
  const sending = useTask()
  const turnOn = useTurnOn(devkits)

  const deploy = sending.isBusy ? 'begins' : stageOf(first)
  // The results of a single devkit are kept until its next deploy.
  useForgetEnded(deploys, {
    isKept: standard?.type === 'device' || deploy !== 'none' || dialog.hasDetails,
  })

  const findNow = useFindNow(track.platform_id)
  const send = (known: Target) =>
    sending.run(async () => {
      const target = await findNow(known)
      if (target) await deploys.send(target)
    })

  const acts = describeManyCard({ ...build, deploy })

  function draw(act: ManyAct): ReactNode {
    switch (act.t) {
      case 'waiting':
        return <CardWaits />
      case 'no package':
        return <NoPackage failure={act.failure} />
      case 'no devkit':
        return <NoDevkit console={ps5Console} gameId={installation.gameInfo.game.id} />
      case 'deploying':
        return (
          <DeployProgress
            entries={entries}
            isGroup={group !== undefined}
            isInstalling={running !== null}
            isCancelling={isCancelling}
            onDetails={dialog.showDetails}
            onCancel={group ? askToCancelAll : askToCancel}
          />
        )
      case 'queued':
        return (
          <DeployNotice isQueued>
            {group
              ? t('GameInstallation.PS5.deployingNoticeMultiple')
              : t('GameInstallation.PS5.deployingNotice', { target: first!.command.hostName })}
          </DeployNotice>
        )
      case 'running':
        return (
          <RunningNotice
            target={act.address}
            isOther={act.isOther}
            onKill={() => build.stop(act.address, act.processId)}
          />
        )
      case 'deploy':
        return (
          <PlaystationDeployButtonMultipleDevice
            hasDefaultDevice={standard !== null}
            onClick={() => (standard ? send(standard) : dialog.chooseTarget())}
            onClickManualDevice={dialog.chooseTarget}
            ctaButtonTips={
              <>
                {standard && <DefaultDevkitCtaTip name={nameOfTarget(standard)} />}
                <LaunchArgumentTipV2 {...launchArguments} />
              </>
            }
          />
        )
      case 'off':
        return (
          <SwitchedOff
            isComingOn={act.devkit.power === 'coming on'}
            onTurnOn={() => void turnOn(act.devkit.address)}
          />
        )
      case 'devkit fails':
        return <DevkitFailure title={t('GameInstallation.PS5.DefaultDevkitError')} failure={act.failure} />
    }
  }

  return (
    <>
      <Acts acts={acts} draw={draw} />
      {dialog.isChoosingTarget && <DeployToDialog track={track} onDeploy={send} onClose={dialog.close} />}
      {dialog.hasDetails && (
        <DeploymentProgressDialog
          entries={entries}
          isInstalling={running !== null}
          isCancelling={isCancelling}
          onSkip={(entry) => void deploys.skip(entry)}
          onCancel={askToCancel}
          onCancelAll={askToCancelAll}
          onClose={dialog.close}
        />
      )}
      {question}
    </>
  )
}

const SwitchedOff = ({ isComingOn, onTurnOn }: { isComingOn: boolean; onTurnOn(): void }) => (
  <ButtonRow>
    <Note type="warning">{t('GameInstallation.PS5.DefaultDevkitNotPowerOnAlert')}</Note>
    <MiddleButton isNext={false} isBusy={isComingOn} onClick={onTurnOn}>
      {t('GameInstallation.PS5.powerOn')}
    </MiddleButton>
  </ButtonRow>
)
