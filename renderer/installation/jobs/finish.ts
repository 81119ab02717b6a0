import { notifyInstallFinish } from '../../foundation/overlay/overlay.ts'
import type { CardTools } from './card-jobs.ts'

/** Controls whose end this page will announce. A download that was paused and resumed is announced only once. */
const awaited = new Set<string>()

export const noteAwaited = (controlId: string) => void awaited.add(controlId)

/** Announces a completed download, and reports its duration to the studio. */
export const makeFinish =
  ({ known, engine }: Pick<CardTools, 'known' | 'engine'>) =>
  async (controlId: string): Promise<void> => {
    awaited.delete(controlId)
    const { gameInfo, channel } = known.installation
    notifyInstallFinish(gameInfo.game.name)
    if (channel) await engine.studio.reportDownload(controlId, channel.id)
  }

/** For a download that was started before the page reloaded. */
export function awaitFinish(tools: Pick<CardTools, 'known' | 'engine'>, controlId: string): void {
  if (awaited.has(controlId)) return
  noteAwaited(controlId)
  tools.engine.actionApis.onInstallFinish({ id: controlId, callback: makeFinish(tools) })
}
