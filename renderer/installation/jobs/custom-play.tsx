import { isLeft, mapRight } from '../../../shared/core/result.ts'
import { CustomPlayDialog } from '../../launch-options/launch-options.tsx'
import type { CustomPlayParam } from '../../launch-options/launch-options.tsx'
import { createBehaviorOverride } from '../action-override.ts'
import { argumentsOf } from '../card-builds.ts'
import type { CardInstallation } from '../card-builds.ts'
import { useInstallationEngine } from '../engine.ts'
import type { CardJob } from './card-jobs.ts'
import { makePlayEnvironment, tellWhy } from './play.tsx'

type Start = Parameters<CustomPlayParam['onLaunch']>[0]

interface CardCustomPlayProps {
  installation: CardInstallation
  options: CustomPlayParam['options']
  onLaunch(start: Start): unknown
  onClose(): void
}

/** Asks for launch arguments or a test account. The caller starts the game. */
export function CardCustomPlay({ installation, options, onLaunch, onClose }: CardCustomPlayProps) {
  const engine = useInstallationEngine()
  const { current, track, gameInfo } = installation
  if (!engine || !current) return null
  const { toPlay } = current
  const { binding, build, smartBuildManifest } = toPlay
  const readDefaults = async () =>
    mapRight(
      await engine.studio.fetchLaunchArguments(binding, argumentsOf(toPlay)),
      (defaultLaunchArguments) => ({ defaultLaunchArguments }),
    )
  return (
    <CustomPlayDialog
      namespace={gameInfo.namespace}
      gameId={gameInfo.game.id}
      trackId={track?.id}
      versionId={build.game_version_id}
      platformId={build.platform_id}
      defaultTrackLaunchArgs={
        track?.launch_argument || smartBuildManifest?.default_launch_process.launch_argument
      }
      fetchDefaultLaunchArgsFn={readDefaults}
      param={{ options, onLaunch }}
      onClose={onClose}
    />
  )
}

/** Lets the member choose launch arguments or an account, then starts the game. */
const playWith = (options: CustomPlayParam['options']): CardJob => ({
  async run(tools) {
    const { known, engine, ask, actionOverride } = tools
    const { installation } = known
    if (!installation.current) return
    const { binding } = installation.current.toPlay
    const start = await ask<Start>(({ answer, close }) => (
      <CardCustomPlay installation={installation} options={options} onLaunch={answer} onClose={close} />
    ))
    if (!start) return
    const execute = createBehaviorOverride(engine.actionApis.doExecute, actionOverride)
    if (isLeft(execute)) return
    const started = await execute.right({
      binding,
      launchArgument: start.launchArgument,
      envVars: { ...start.additionalEnvVars, ...makePlayEnvironment(installation, engine.studio.userId) },
    })
    if (isLeft(started)) tellWhy(tools, started.left)
  },
})

export const playWithMyLaunchArguments = playWith({ isWithLaunchArgument: true })

export const playWithTestAccount = playWith({
  isWithTarvexAccount: true,
  enableLaunchWithTXCloudAccount: true,
})
