import { notifyInstallFinish } from '../../foundation/overlay/overlay.ts'
import type { CardTools } from './card-jobs.ts'

/** Downloads of whose end this page will tell. One that is paused and goes on has one end. */
const awaited = new Set<string>()

export const noteAwaited = (controlId: string) => void awaited.add(controlId)

/** Tells the member, and the studio how long it took. */
export const makeFinish =
  ({ known, engine }: Pick<CardTools, 'known' | 'engine'>) =>
  async (controlId: string): Promise<void> => {
    awaited.delete(controlId)
    const { gameInfo, channel } = known.installation
    notifyInstallFinish(gameInfo.game.name)
    if (channel) await engine.studio.reportDownload(controlId, channel.id)
  }

/** For a download that another run of the page has begun. */
export function awaitFinish(tools: Pick<CardTools, 'known' | 'engine'>, controlId: string): void {
  if (awaited.has(controlId)) return
  noteAwaited(controlId)
  tools.engine.actionApis.onInstallFinish({ id: controlId, callback: makeFinish(tools) })
}
