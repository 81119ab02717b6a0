/** The part of a build's card that both consoles share. */
import { use } from 'react'
import type { ReactNode } from 'react'

import { useOpened, useTask } from '../../foundation/hooks/hooks.ts'
import {
  CardCustomPlay,
  DeployButton,
  LaunchArgumentTipV2,
  MiddleRoom,
  PlayStationPlayAndRedeployButton,
} from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import {
  Acts,
  CardWaits,
  DeployNotice,
  DevkitFailure,
  NextStep,
  OtherDevkitsButton,
  RunningNotice,
} from '../kit/card-middle.tsx'
import type { ConsoleAct } from './card-face.ts'
import { NoDevkit, NoPackage, useTurnOn } from './card-steps.tsx'
import { ConnectDevkitDialog } from './connect-dialog.tsx'
import type { Console } from './console.ts'
import { SendToOtherConsoleDialog } from './send-elsewhere-dialog.tsx'
import { useConsoleBuild } from './use-console-build.ts'
import { useSending } from './use-sending.ts'

type CardDialog = 'connect' | 'elsewhere' | 'custom play'

interface ConsoleCardProps extends DevkitPartProps {
  /** Contains hooks, so it must not change between renders. */
  console: Console
}

export function ConsoleCard({ console, ...part }: ConsoleCardProps) {
  const { installation, launchArguments } = part
  const { devkits, devkit, acts, isStarting, stop } = useConsoleBuild(console, installation)
  const { play, launch, deploy, deployAndPlay } = useSending(console, part)
  const { isBusy, run } = useTask()
  const turnOn = useTurnOn(devkits)
  const { opened: dialog, open, close } = useOpened<CardDialog>()

  // Shown below the button, or beside it if there is no room.
  const others = (devkits.list?.length ?? 0) > 1 && (
    <OtherDevkitsButton onClick={() => open(console.sendsElsewhere ? 'elsewhere' : 'connect')} />
  )
  const isSmall = use(MiddleRoom).isSmall || acts.length > 1
  const button = {
    isBusy: isBusy || isStarting,
    ctaButtonTips: isSmall ? others : <LaunchArgumentTipV2 {...launchArguments} />,
  }

  function draw(act: ConsoleAct): ReactNode {
    switch (act.t) {
      case 'waiting':
        return <CardWaits />
      case 'no package':
        return <NoPackage failure={act.failure} />
      case 'no devkit':
        return <NoDevkit console={console} gameId={installation.gameInfo.game.id} />
      case 'not connected':
        return (
          <NextStep
            warning={t('GameInstallation.PS5.DefaultDevkitNotConnectedAlert')}
            action={t('GameInstallation.PS5.selectDevkitButton')}
            onClick={() => open('connect')}
          />
        )
      case 'off':
        return (
          <NextStep
            warning={t('GameInstallation.PS5.DefaultDevkitNotPowerOnAlert')}
            action={t('GameInstallation.PS5.powerOn')}
            isBusy={act.devkit.power === 'coming on'}
            onClick={() => void turnOn(act.devkit.address)}
          >
            {others}
          </NextStep>
        )
      case 'devkit fails':
        return (
          <DevkitFailure title={t('GameInstallation.PS5.DefaultDevkitError')} failure={act.failure}>
            {others}
          </DevkitFailure>
        )
      case 'deploy':
        return (
          <>
            <DeployButton {...button} onClick={() => run(() => deployAndPlay(act.devkit))} />
            {!isSmall && others}
          </>
        )
      case 'play':
        return (
          <>
            <PlayStationPlayAndRedeployButton
              {...button}
              onPlay={() => run(() => play(act.devkit))}
              onCustomPlay={() => open('custom play')}
              onRedeploy={() => run(() => deploy(act.devkit))}
            />
            {!isSmall && others}
          </>
        )
      case 'deploying':
        return (
          <DeployNotice isQueued={act.isQueued}>
            {t('GameInstallation.PS5.deployingNotice', { target: act.address })}
          </DeployNotice>
        )
      case 'running':
        return (
          <RunningNotice
            target={act.address}
            isOther={act.isOther}
            onKill={() => stop(act.address, act.processId)}
          />
        )
    }
  }

  return (
    <>
      <Acts acts={acts} draw={draw} />
      {dialog === 'connect' && (
        <ConnectDevkitDialog console={console.name} devkits={devkits} onClose={close} />
      )}
      {dialog === 'elsewhere' && <SendToOtherConsoleDialog {...part} console={console} onClose={close} />}
      {dialog === 'custom play' && devkit && (
        <CardCustomPlay
          installation={installation}
          options={{ isWithLaunchArgument: true }}
          onLaunch={({ launchArgument }) => run(() => launch(devkit, launchArgument))}
          onClose={close}
        />
      )}
    </>
  )
}
