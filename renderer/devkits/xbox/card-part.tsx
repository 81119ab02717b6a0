import { use, useState } from 'react'
import type { ReactNode } from 'react'

import {
  DeployButton,
  DeviceAddressCtaTip,
  LaunchArgumentTipV2,
  MiddleRoom,
} from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant, Note } from '../../widgets/screen/screen.ts'
import { AddDevkitStep } from '../kit/add-devkit-step.tsx'
import { Acts, CardWaits, DeployNotice, GameRuns, GameStops, NextStep } from '../kit/card-middle.tsx'
import type { XboxAct } from './card-face.ts'
import { ChooseDefaultDialog } from './choose-default-dialog.tsx'
import { DeployToXboxProgress } from './deploy-progress.tsx'
import { useXboxTools } from './devkits.ts'
import { useCardBuild } from './use-card-build.ts'

/** Shown in the card of an installed Xbox build. */
export function XboxCardPart(part: DevkitPartProps) {
  const { phase } = useXboxTools()
  if (phase === 'asking') return <CardWaits />
  if (phase === 'ready') return <XboxCard {...part} />
  return <Note type="warning">{t('GameInstallation.Xbox.NoGameDKAlert')}</Note>
}

function XboxCard(part: DevkitPartProps) {
  const { type, folder, devkits, acts, isSending, deploy, stop } = useCardBuild(part)
  const [isChoosing, setIsChoosing] = useState(false)
  const isSmall = use(MiddleRoom).isSmall || acts.length > 1

  function draw(act: XboxAct): ReactNode {
    switch (act.t) {
      case 'waiting':
        return <CardWaits />
      case 'no devkit':
        return (
          <AddDevkitStep
            warning={t('GameInstallation.Xbox.NoDevkitAlert')}
            devicesPath="/xboxManager"
            gameId={part.installation.gameInfo.game.id}
          />
        )
      case 'no default':
        return (
          <NextStep
            warning={`No Default ${type === 'xsx' ? 'XSX' : 'Xbox One'} DevKit Selected`}
            action={t('GameInstallation.Xbox.selectDefaultDevkitButton')}
            onClick={() => setIsChoosing(true)}
          />
        )
      case 'deploy':
        return (
          <DeployButton
            isBusy={isSending}
            onClick={() => deploy(act.devkit.address)}
            ctaButtonTips={
              <>
                <DeviceAddressCtaTip address={act.devkit.address} />
                {!isSmall && <LaunchArgumentTipV2 {...part.launchArguments} />}
              </>
            }
          />
        )
      case 'deploying':
        return act.isQueued ? (
          <DeployNotice isQueued>
            {t('GameInstallation.Xbox.deployingNotice', { target: act.address })}
          </DeployNotice>
        ) : (
          <DeployToXboxProgress address={act.address} folder={folder} />
        )
      case 'running':
        return (
          <GameRuns
            stop={
              <Button
                buttonVariant={ButtonVariant.destructive}
                buttonSize={ButtonSize.small}
                onClick={() => stop(act.devkit.address)}
              >
                Stop
              </Button>
            }
          >
            {t('GameInstallation.Xbox.playingNotice', { target: act.devkit.address })}
          </GameRuns>
        )
      case 'stopping':
        return (
          <GameStops>{t('GameInstallation.Xbox.stoppingNotice', { target: act.devkit.address })}</GameStops>
        )
    }
  }

  return (
    <>
      <Acts acts={acts} draw={draw} />
      {isChoosing && (
        <ChooseDefaultDialog
          type={type}
          folder={folder}
          devkits={devkits}
          onClose={() => setIsChoosing(false)}
        />
      )}
    </>
  )
}
