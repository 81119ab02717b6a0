/** Makes games for the member who is signed in, and deletes those that could not be completed. */
import { sleep } from '../../../shared/core/clock.ts'
import { list, nullable } from '../../../shared/core/codec.ts'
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
import { findChannelsToMake } from './channels-to-make.ts'
import { makeGame, unknownFailure } from './make-game.ts'
import type { CreatedGame, CreationTools, GamePlan } from './make-game.ts'
import { takeBackSetup } from './take-back.ts'
import type { TakenBack } from './take-back.ts'

const keptSetup = keptByMember('begun-game-setup', nullable(BegunSetupCodec))
/**
 * Games that the studio refuses to delete. Each start of the hub tries again, and other set-ups do not wait for them.
 */
const refusedSetups = keptByMember('refused-game-setups', list(BegunSetupCodec))

const STILL_THERE =
  'The half-made game is still there, since the studio refuses to delete it.\nThe hub tries again when it next starts.'

const IN_USE =
  'The half-made game stays, since a colleague already works with it.\nAdd what is missing in that game, or choose another name for a new one.'

const report = reportTo('[onboarding] / create game')

/**
 * The pause between attempts to delete a half-made game. Earlier requests may still reach the studio in the meantime.
 */
const REPEAT_MS = 15_000

interface DeskOptions extends Caller {
  userId: string
  /** Called after a half-made game was deleted, since the list of games and the newest set-up may have changed. */
  onTakenBack(): void
}

export type SetupDesk = ReturnType<typeof makeSetupDesk>

export function makeSetupDesk({ userId, onTakenBack, ...options }: DeskOptions) {
  const oneByOne = inTurn()
  const stopper = new AbortController()

  const apiAsyncParam = APIAsyncParam.withAnswerLimit(onlyAs(userId, options).apiAsyncParam)
  const caller = { apiAsyncParam, userId }

  const keep = (begun: BegunSetup | null) => keptSetup.save(userId, begun)

  const loadRefused = async () => (await refusedSetups.load(userId)) ?? []

  /** The names of half-made games that stay. Without a hint, the next attempt would only find the name taken. */
  const namesInUse = new Set<string>()

  async function takeBack(begun: BegunSetup): Promise<TakenBack> {
    const taken = await takeBackSetup(begun, caller)
    const { name } = begun.answers.setup.game
    if (taken.game === 'in use') namesInUse.add(name)
    // No game has this name any more, or the studio has accepted it for this one.
    else if (begun.gameId || taken.isNameFree) namesInUse.delete(name)
    return taken
  }

  async function keepRefused(begun: BegunSetup): Promise<void> {
    const others = (await loadRefused()).filter(({ setupId }) => setupId !== begun.setupId)
    await refusedSetups.save(userId, [...others, begun])
  }

  /** False while the studio cannot be reached. */
  async function takeBackKept(): Promise<boolean> {
    const begun = await keptSetup.load(userId)
    if (!begun) return true
    const { game } = await takeBack(begun)
    if (game === 'unknown') return false
    if (game === 'refused') await keepRefused(begun)
    await keep(null)
    onTakenBack()
    return true
  }

  async function takeBackRefused(): Promise<void> {
    const refused = await loadRefused()
    if (refused.length === 0) return
    const waiting: BegunSetup[] = []
    for (const begun of refused) {
      const { game } = await takeBack(begun)
      if (game === 'settled' || game === 'in use') onTakenBack()
      else waiting.push(begun)
    }
    await refusedSetups.save(userId, waiting)
  }

  async function takeBackLater(): Promise<void> {
    do await sleep(REPEAT_MS, undefined, stopper.signal)
    while (!stopper.signal.aborted && !(await oneByOne(takeBackKept)))
  }

  /** Keeps the note while there may be something to delete. A request without an answer may take effect only later. */
  async function closeNote(begun: BegunSetup, game: TakenBack['game'], mayAppear: boolean): Promise<void> {
    if (game === 'refused') await keepRefused(begun)
    if (game === 'unknown' || (mayAppear && !begun.gameId)) void takeBackLater().catch(report)
    else await keep(null)
  }

  /** Returns a message for the member if the game cannot be created. */
  async function create(
    plan: GamePlan,
    makeKey: CreationTools['makeKey'],
  ): Promise<Result<string, CreatedGame>> {
    const rollbackFailure = () => t('gameSetup.createGameConfiguration.rollback.error')
    if (!(await takeBackKept())) return left(rollbackFailure())
    await takeBackRefused()
    const { namespace, state } = plan
    const channels = await findChannelsToMake(state, { apiAsyncParam, namespace })
    if (isLeft(channels)) return channels
    const answers = generateGameSetupInfo({ status: 'INTEGRATION', state })
    let begun: BegunSetup = { namespace, answers, setupId: null, gameId: null, channelIds: [], trackIds: [] }
    // Without this record, a half-made game would stay if the hub ended now.
    if (!(await keep(begun))) return left(unknownFailure())
    const tools: CreationTools = {
      apiAsyncParam,
      note: (change) => keep((begun = { ...begun, ...change(begun) })),
      forget: () => keep(null),
      makeKey,
    }
    const made = await makeGame(plan, channels.right, tools).catch((error: unknown) => {
      report(error)
      return left({ message: unknownFailure(), isUnanswered: false })
    })
    if (!isLeft(made)) return made

    const { message, isUnanswered } = made.left
    if (!begun.setupId && !isUnanswered) {
      // Not even the answers were saved.
      await keep(null)
      return left(message)
    }
    await keep(begun)
    const { game, areAnswersBack } = await takeBack(begun)
    await closeNote(begun, game, isUnanswered)
    const why = areAnswersBack || !begun.setupId ? message : rollbackFailure()
    const { name } = answers.setup.game
    const isStillThere = (await loadRefused()).some((refused) => refused.answers.setup.game.name === name)
    if (isStillThere) return left(`${why}\n${STILL_THERE}`)
    return left(namesInUse.has(name) ? `${why}\n${IN_USE}` : why)
  }

  async function resume(): Promise<void> {
    const begun = await keptSetup.load(userId)
    if (!begun) return
    const { game } = await takeBack(begun)
    onTakenBack()
    await closeNote(begun, game, true)
  }

  return {
    create: (plan: GamePlan, makeKey: CreationTools['makeKey']) => oneByOne(() => create(plan, makeKey)),
    /** Deletes what an earlier page has left half made. */
    async resume(): Promise<void> {
      await oneByOne(resume)
      // The studio may refuse these for long, so the page does not wait for them.
      void oneByOne(takeBackRefused).catch(report)
    },
    stop: () => stopper.abort(),
  }
}
