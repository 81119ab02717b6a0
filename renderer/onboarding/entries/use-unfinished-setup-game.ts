/** Starts the game set-up, whether from the banner, from "New Game" or from the help menu. */
import { atom, useAtom } from 'jotai'

import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { isSetupUnfinished } from '../../page-shell/data/onboarding-flags.ts'
import { useGameSetupLatest, useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { describeEntryFailure } from '../entry-failure.ts'
import { keptPutAside } from '../plan/put-aside.ts'

type Action = 'CONTINUE_SETUP' | 'START_NEW_SETUP'

/** The namespace of an unfinished set-up while the member is asked whether to continue it. Otherwise null. */
const questionAtom = atom<string | null>(null)
/** An atom, because the component that has started the action may have unmounted by then. */
const runningAtom = atom<Action | null>(null)

export function useUnfinishedSetupGame({ namespace }: { namespace: string }) {
  const [asked, setAsked] = useAtom(questionAtom)
  const [running, setRunning] = useAtom(runningAtom)
  const { userId } = useMember().user
  const { isBusy, run } = useTask()
  const notify = useNotify()
  const latest = useGameSetupLatest({ namespace })
  const { addOnboardingState, refetch } = useOnboardingInfo({ namespace })

  /** Reads the journal again even if the entry was refused, since the journal may have changed. */
  async function start(): Promise<void> {
    const added = await addOnboardingState({ stateName: 'SETUP_GAME_START', isSkipped: false })
    await refetch()
    // After a refusal the question stays open for another try.
    if (!isLeft(added)) setAsked(null)
  }
  /** Reads the newest set-up first, since a colleague may have begun, saved or finished one in the meantime. */
  async function withNewest(then: (setup: GameSetup | null) => Promise<void> | void): Promise<void> {
    const { data: setup = null, error } = await latest.refetch()
    if (error) notify.warn(describeEntryFailure(error))
    else await then(setup)
  }
  const answer = (action: Action, then: (setup: GameSetup | null) => Promise<void>) =>
    run(async () => {
      setRunning(action)
      try {
        await withNewest(then)
      } finally {
        setRunning(null)
      }
    })

  return {
    isLoading: latest.isLoading || isBusy || running !== null,
    isShowUnfinisedSetupGameDialog: asked === namespace,
    isLoadingContinueSetup: running === 'CONTINUE_SETUP',
    isLoadingStartNewSetup: running === 'START_NEW_SETUP',
    onClickSetup: () =>
      run(() => withNewest((setup) => (isSetupUnfinished(setup) ? setAsked(namespace) : start()))),
    onContinueSetup: () =>
      answer('CONTINUE_SETUP', async (setup) => {
        if (setup?.state === 'COMPLETED') {
          setAsked(null)
          notify.info('A colleague has finished this game setup meanwhile.')
          return
        }
        await keptPutAside.forget(userId)
        await start()
      }),
    /** Colleagues can still continue the saved set-up, until this member saves new answers. */
    onStartNewSetup: () =>
      answer('START_NEW_SETUP', async (setup) => {
        if (setup) await keptPutAside.save(userId, setup.id)
        await start()
      }),
    onCloseUnfinishedSetupGameDialog: () => setAsked(null),
  }
}
