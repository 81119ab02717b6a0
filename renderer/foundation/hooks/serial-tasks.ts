import { inTurn } from '../../../shared/core/in-turn.ts'

/** `inTurn` under the name that the devkit screens know. */
export const SerialTasks = {
  make() {
    const enqueueTask = inTurn()
    return { enqueueTask, clonePromiseAt: enqueueTask.outcomeAt }
  },
}
