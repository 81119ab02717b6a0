import type { ChannelTable } from '../../../shared/bridge/channels.ts'
import { makeChannelSubscriber } from '../../../shared/bridge/client.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { makeHeard } from '../../../test/harness/page-client.ts'
import type { Heard } from '../../../test/harness/page-client.ts'

export type HeardMessage = [channel: string, payload: unknown]

/**
 * Records everything that is published to a page from now on, in order and with the table's name for each publication.
 */
export function hearAll({ shell }: TestHub, table: ChannelTable): Heard<HeardMessage> {
  const page = shell.connectPage()
  return makeHeard<HeardMessage>(Object.keys(table).join(', '), (hear) => {
    const stops = Object.entries(table).map(([name, channel]) =>
      channel.kind === 'publication'
        ? makeChannelSubscriber(page, channel).events.subscribe('message', (payload) => hear([name, payload]))
        : () => {},
    )
    return () => stops.forEach((stop) => stop())
  })
}
