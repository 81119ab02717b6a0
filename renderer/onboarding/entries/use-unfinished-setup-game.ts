/** The one way into the game set-up, from the banner, from "New Game" and from the help menu. */
import { atom, useAtom } from 'jotai'

import { isLeft } from '../../../shared/core/result.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import {
  useAddGameSetupState,
  useGameSetupLatest,
  useOnboardingInfo,
  useReadSetupsAgain,
} from '../../page-shell/data/onboarding.ts'
import { describeEntryFailure } from '../entry-failure.ts'
import { generateGameSetupInfo, setupGameDefaultValues } from '../plan/setup-form.ts'

type Action = 'CONTINUE_SETUP' | 'START_NEW_SETUP'

/** The namespace in which somebody has left a set-up half done, while the member is asked what to do about it. */
const questionAtom = atom<string | null>(null)
/** Whoever has asked may be gone by then, such as a menu that closes. */
const runningAtom = atom<Action | null>(null)

export function useUnfinishedSetupGame({ namespace }: { namespace: string }) {
  const [asked, setAsked] = useAtom(questionAtom)
  const [running, setRunning] = useAtom(runningAtom)
  const { isBusy, run } = useTask()
  const notify = useNotify()
  const latest = useGameSetupLatest({ namespace })
  const { addOnboardingState, refetch } = useOnboardingInfo({ namespace })
  const adding = useAddGameSetupState()
  const readSetupsAgain = useReadSetupsAgain()

  /** The flags are read again even if the entry was refused: a colleague's may stand there. */
  async function start(): Promise<void> {
    const added = await addOnboardingState({ stateName: 'SETUP_GAME_START', isSkipped: false })
    await refetch()
    // After a refusal the question stays, for another try.
    if (!isLeft(added)) setAsked(null)
  }
  const doing = async (action: Action, task: () => Promise<void>) => {
    setRunning(action)
    try {
      await task()
    } finally {
      setRunning(null)
    }
  }
  const startNew = () =>
    doing('START_NEW_SETUP', async () => {
      const empty = generateGameSetupInfo({ status: 'GAME', state: setupGameDefaultValues })
      const onError = ({ error }: HookError) => notify.warn(describeEntryFailure(error))
      const saved = await adding.mutate({ namespace, bodyParams: empty }, { onError })
      if (!saved || isLeft(saved)) return
      await readSetupsAgain()
      await start()
    })
  const continueSetup = () => doing('CONTINUE_SETUP', start)

  return {
    isLoading: latest.isLoading || isBusy || running !== null,
    isShowUnfinisedSetupGameDialog: asked === namespace,
    isLoadingContinueSetup: running === 'CONTINUE_SETUP',
    isLoadingStartNewSetup: running === 'START_NEW_SETUP',
    /** Reads the newest set-up first: a colleague may have begun or finished one meanwhile. */
    onClickSetup: () =>
      run(async () => {
        const { data: setup, error } = await latest.refetch()
        if (error) return notify.warn(describeEntryFailure(error))
        if (setup?.state === 'COMPLETED') return startNew()
        const { name = '', target_platforms = [] } = setup?.setup.game ?? {}
        if (name === '' && target_platforms.length === 0) return start()
        setAsked(namespace)
      }),
    onContinueSetup: () => run(continueSetup),
    onStartNewSetup: () => run(startNew),
    onCloseUnfinishedSetupGameDialog: () => setAsked(null),
  }
}
