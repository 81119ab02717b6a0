import { isLeft, right } from '../../shared/core/result.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { useMember } from '../foundation/state/state.ts'
import { DialogBody, ErrorContent, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import { LaunchExecution } from './launch-execution.tsx'
import { describeProfileFailure, useLaunchProfile } from './launch-profile.ts'
import { PlaytestLaunchDialogShell } from './launch-view.tsx'
import type { PlaytestRequest } from './playtest-executor.ts'
import type { GameStart } from './playtest-game.ts'
import styles from './playtest-launcher.module.css'

/** A launch that a card has passed to this dialog. */
export interface PlaytestLaunch extends Pick<PlaytestRequest, 'track' | 'executeFn' | 'executeParam'> {
  /** Tells the card how its game has started, once the whole launch has ended. */
  executePromiseResolve(start: GameStart): void
}

interface PlaytestCardLaunchDialogProps {
  playtestLaunchData: PlaytestLaunch
  onClose(): void
}

/** Hides a failed start from the card, because the dialog has already shown the reason. */
const toAnswer = (start: GameStart): GameStart => (isLeft(start) ? right({ pid: undefined }) : start)

/** Starts the launch when it is mounted. It can only be closed after the launch has ended. */
export function PlaytestCardLaunchDialog({ playtestLaunchData, onClose }: PlaytestCardLaunchDialogProps) {
  const { executePromiseResolve, ...launch } = playtestLaunchData
  const { binding } = launch.executeParam
  const appVars = useAppVars()
  const member = useMember()
  const { getSessionFn } = useAPIAsyncParamContextNonAborting()
  const namespace = binding.criteria.namespace ?? member.namespace
  const { data: launchProfile, error, fetchData } = useAnswer(useLaunchProfile(), { namespace, binding })
  const answer = (start: GameStart) => executePromiseResolve(toAnswer(start))

  // This comes first: when a hidden page is shown again it reloads the profile, and an error then must not affect a
  // running launch.
  if (launchProfile) {
    const request = { ...launch, appVars, namespace, launchProfile, getSessionFn }
    return (
      <PlaytestLaunchDialogShell>
        <LaunchExecution request={request} onEnd={answer} onClose={onClose} />
      </PlaytestLaunchDialogShell>
    )
  }
  if (error) {
    const leave = () => {
      answer(right({ pid: undefined }))
      onClose()
    }
    return (
      <PlaytestLaunchDialogShell onClose={leave}>
        <DialogBody>
          <ErrorContent
            errorTitle="Failed to get the game's launch profile"
            errorMessage={describeProfileFailure(error.error)}
            onRefresh={() => void fetchData({ namespace, binding })}
          />
        </DialogBody>
      </PlaytestLaunchDialogShell>
    )
  }
  return (
    <PlaytestLaunchDialogShell>
      <DialogBody className={styles.loading}>
        <ThreeDotsLoading />
      </DialogBody>
    </PlaytestLaunchDialogShell>
  )
}
