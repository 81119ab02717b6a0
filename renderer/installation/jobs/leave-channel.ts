/** Whoever leaves a channel gives up what is still coming for its tracks. Builds that are complete stay. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { CardJob } from './card-jobs.ts'

/** Heard by the channel's cards, so before its page closes. */
const leaving = new BaseAppEvent<{ leave: { channelId: string } }>()

export const cancelDownloadsOf = (channelId: string): void => void leaving.emit('leave', { channelId })

export const whenChannelIsLeft = (channelId: string, giveUp: () => void) =>
  leaving.subscribe('leave', (left) => {
    if (left.channelId === channelId) giveUp()
  })

export const giveUpDownload: CardJob = {
  async run({ known: { installation }, engine }) {
    const { controlReference } = installation
    // The engine leaves alone what is complete.
    if (controlReference) await engine.actionApis.addCancelJob({ controlReference })
  },
}
