/** Makes games for the member who is signed in, and leaves nothing of those that come to nothing. */
import { sleep } from '../../../shared/core/clock.ts'
import { nullable } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft, left } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { onlyAs } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { keptByMember } from '../../foundation/state/state.ts'
import { t } from '../../texts/texts.ts'
import { generateGameSetupInfo } from '../plan/setup-form.ts'
import { BegunSetupCodec } from './begun-setup.ts'
import type { BegunSetup } from './begun-setup.ts'
import { makeGame, unknownFailure } from './make-game.ts'
import type { CreatedGame, CreationTools, GamePlan } from './make-game.ts'
import { takeBackSetup } from './take-back.ts'

const keptSetup = keptByMember('begun-game-setup', nullable(BegunSetupCodec))

const report = reportTo('[onboarding] / create game')

/** Until a studio that could not be reached is tried again. What got no answer may arrive until then, too. */
const REPEAT_MS = 15_000

interface DeskOptions extends Caller {
  userId: string
  /** The studio has a game less, and perhaps an unfinished set-up more. */
  onTakenBack(): void
}

export type SetupDesk = ReturnType<typeof makeSetupDesk>

export function makeSetupDesk({ userId, onTakenBack, ...options }: DeskOptions) {
  const oneByOne = inTurn()
  const stopper = new AbortController()

  const apiAsyncParam = APIAsyncParam.withAnswerLimit(onlyAs(userId, options).apiAsyncParam)
  const caller = { apiAsyncParam, userId }

  const keep = (begun: BegunSetup | null) => keptSetup.save(userId, begun)

  /** True when nothing is left. */
  async function takeBackKept(): Promise<boolean> {
    const begun = await keptSetup.load(userId)
    if (!begun) return true
    const { isGone } = await takeBackSetup(begun, caller)
    if (!isGone) return false
    await keep(null)
    onTakenBack()
    return true
  }

  async function takeBackLater(): Promise<void> {
    do await sleep(REPEAT_MS, undefined, stopper.signal)
    while (!stopper.signal.aborted && !(await oneByOne(takeBackKept)))
  }
  const goOnLater = () => void takeBackLater().catch(report)

  /** The message for the member. */
  async function create(
    plan: GamePlan,
    makeKey: CreationTools['makeKey'],
  ): Promise<Result<string, CreatedGame>> {
    const rollbackFailure = () => t('gameSetup.createGameConfiguration.rollback.error')
    if (!(await takeBackKept())) return left(rollbackFailure())
    const { namespace, state } = plan
    const answers = generateGameSetupInfo({ status: 'INTEGRATION', state })
    let begun: BegunSetup = { namespace, answers, setupId: null, gameId: null, channelIds: [], trackIds: [] }
    await keep(begun)
    const tools: CreationTools = {
      apiAsyncParam,
      note: (change) => keep((begun = { ...begun, ...change(begun) })),
      forget: () => keep(null),
      makeKey,
    }
    const made = await makeGame(plan, tools).catch((error: unknown) => {
      report(error)
      return left({ message: unknownFailure(), isUnanswered: false })
    })
    if (!isLeft(made)) return made

    const { message, isUnanswered } = made.left
    await keep(begun)
    const { isGone, areAnswersBack } = await takeBackSetup(begun, caller)
    if (isGone && (begun.gameId || !isUnanswered)) await keep(null)
    else goOnLater()
    return left(areAnswersBack || !begun.setupId ? message : rollbackFailure())
  }

  return {
    create: (plan: GamePlan, makeKey: CreationTools['makeKey']) => oneByOne(() => create(plan, makeKey)),
    /** Takes back what the page before could not end, as far as the studio can be reached. */
    resume: () =>
      oneByOne(async () => {
        const begun = await keptSetup.load(userId)
        if (!begun) return
        const { isGone } = await takeBackSetup(begun, caller)
        onTakenBack()
        if (isGone && begun.gameId) await keep(null)
        else goOnLater()
      }),
    stop: () => stopper.abort(),
  }
}
