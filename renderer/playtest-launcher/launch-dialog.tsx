import { isLeft, right } from '../../shared/core/result.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { useMember } from '../foundation/state/state.ts'
import { DialogBody, ErrorContent, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import { LaunchExecution } from './launch-execution.tsx'
import { describeFailure, useLaunchProfile } from './launch-profile.ts'
import { PlaytestLaunchDialogShell } from './launch-view.tsx'
import type { PlaytestRequest } from './playtest-executor.ts'
import type { GameStart } from './playtest-game.ts'
import styles from './playtest-launcher.module.css'

/** A play that its card has handed over. */
export interface PlaytestLaunch extends Pick<PlaytestRequest, 'track' | 'executeFn' | 'executeParam'> {
  /** Tells the card how its game has started, once everything is over. */
  executePromiseResolve(start: GameStart): void
}

interface PlaytestCardLaunchDialogProps {
  playtestLaunchData: PlaytestLaunch
  onClose(): void
}

/** The dialog has told already why a game did not start. */
const toAnswer = (start: GameStart): GameStart => (isLeft(start) ? right({ pid: undefined }) : start)

/** Runs a launch as soon as it is in the page. It can be closed when everything is over. */
export function PlaytestCardLaunchDialog({ playtestLaunchData, onClose }: PlaytestCardLaunchDialogProps) {
  const { executePromiseResolve, ...launch } = playtestLaunchData
  const { binding } = launch.executeParam
  const appVars = useAppVars()
  const member = useMember()
  const { getSessionFn } = useAPIAsyncParamContextNonAborting()
  const namespace = binding.criteria.namespace ?? member.namespace
  const { data: launchProfile, error, fetchData } = useAnswer(useLaunchProfile(), { namespace, binding })
  const answer = (start: GameStart) => executePromiseResolve(toAnswer(start))

  // A page that comes back reads it again, and a launch that has begun does not depend on that.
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
            errorMessage={describeFailure(error.error)}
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
