import { use, useState } from 'react'

import { isLeft, isRight, mapRight } from '../../shared/core/result.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import {
  GameInstallationRunButton,
  HubWishesContext,
  ServerCtaTip,
  useInstallationEngine,
} from '../installation/installation.ts'
import { describeRefusal } from '../installation-orchestration/installation-orchestration.ts'
import { CustomPlayDialog } from '../launch-options/launch-options.tsx'
import type { CustomPlayParam } from '../launch-options/launch-options.tsx'
import { t } from '../texts/texts.ts'
import type { MyBuild } from './my-build.ts'

const clickDatas = {
  playWithNewInstance: CLICK_DATA_EVENTS.MY_BUILDS_PLAY_WITH_NEW_INSTANCE,
  playWithLaunchArgument: CLICK_DATA_EVENTS.MY_BUILDS_PLAY_WITH_MY_LAUNCH_ARGUMENTS,
}

interface PlayButtonProps {
  my: MyBuild
  isPlaying: boolean
  isServer: boolean
}

/** Starts the build with its own launch arguments, not with those of a track. */
export function PlayButton({ my, isPlaying, isServer }: PlayButtonProps) {
  const { featureFlag } = use(HubWishesContext)
  const engine = useInstallationEngine()
  const notify = useNotify()
  const { isBusy: isStarting, run } = useTask()
  const [choice, setChoice] = useState<CustomPlayParam['options'] | null>(null)
  const { binding } = my.control

  async function start(launchArgument: string, envVars?: Record<string, string>) {
    const started = await engine?.actionApis.doExecute({
      binding,
      entryPoint: my.launch?.entry_point,
      launchArgument,
      ...(envVars && { envVars }),
    })
    if (started && isLeft(started)) {
      notify.warn(`${t('Error.gameCannotBePlayed')} ${describeRefusal(started.left) ?? ''}`.trimEnd())
    }
  }
  async function play() {
    const found = await engine?.studio.fetchLaunchArguments(binding, my.launch?.launch_argument)
    if (found && isLeft(found)) notify.warn('Cannot get default launch arguments, playing without it')
    await start(found && isRight(found) ? found.right : '')
  }
  return (
    <>
      {isServer && isPlaying && <ServerCtaTip />}
      <GameInstallationRunButton
        isSmall
        isPlaying={isPlaying}
        onLoading={isStarting}
        isEnablePlayWithTXAccount={featureFlag.kelvo_play_and_login_with_tx_account === true}
        clickDatas={clickDatas}
        onClick={() => run(play)}
        onPlayWithNewInstance={isPlaying ? () => void play() : undefined}
        onPlayWithMyLaunchArguments={() => setChoice({ isWithLaunchArgument: true })}
        onPlayWithTarvexAccount={() =>
          setChoice({ enableLaunchWithTXCloudAccount: true, isWithTarvexAccount: true })
        }
      />
      {choice && <CustomPlay my={my} options={choice} onStart={start} onClose={() => setChoice(null)} />}
    </>
  )
}

interface CustomPlayProps {
  my: MyBuild
  options: CustomPlayParam['options']
  onStart(launchArgument: string, envVars: Record<string, string>): Promise<void>
  onClose(): void
}

function CustomPlay({ my: { control, build, version, launch }, options, onStart, onClose }: CustomPlayProps) {
  const { namespace } = useMember()
  const engine = useInstallationEngine()
  if (!engine) return null
  const { binding } = control
  return (
    <CustomPlayDialog
      namespace={binding.criteria.namespace ?? namespace}
      gameId={binding.criteria.gameId}
      // On this page, the member's own arguments are stored for each installed build instead of for a track.
      trackId={binding.controlId}
      versionId={version.id}
      platformId={build.platform_id}
      fetchDefaultLaunchArgsFn={async () =>
        mapRight(
          await engine.studio.fetchLaunchArguments(binding, launch?.launch_argument),
          (defaultLaunchArguments) => ({ defaultLaunchArguments }),
        )
      }
      param={{
        options,
        onLaunch: ({ launchArgument, additionalEnvVars }) => onStart(launchArgument, additionalEnvVars),
      }}
      onClose={onClose}
    />
  )
}
