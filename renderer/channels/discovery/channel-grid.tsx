import { useVirtualizer } from '@tanstack/react-virtual'
import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import type { RefObject } from 'react'

import type { Channel } from '../../../shared/api/channels/records.ts'
import type { useDiscoverChannelPages } from '../../page-shell/data/discovery.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { t } from '../../texts/texts.ts'
import { EndOfList, FailedState } from '../../widgets/screen/screen.ts'
import { useMembership } from '../use-membership.ts'
import { DiscoveryCard } from './discovery-card.tsx'
import styles from './discovery.module.css'
import { useKeptPlace } from './use-kept-place.ts'

const COLUMN_WIDTH = 375
const ROW_HEIGHT = 295

interface ChannelGridProps {
  channels: readonly Channel[]
  /** The ids of the channels to which the member has subscribed. */
  joined: ReadonlySet<string>
  list: ReturnType<typeof useDiscoverChannelPages>
}

/** There may be thousands of channels, so only the cards in sight are rendered. */
export function ChannelGrid({ channels, joined, list }: ChannelGridProps) {
  const frame = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const columns = useColumns(frame)
  const rows = useVirtualizer({
    count: Math.ceil(channels.length / columns),
    getScrollElement: () => box.current,
    estimateSize: () => ROW_HEIGHT,
    overscan: 3,
    useFlushSync: false,
  })
  const inSight = rows.getVirtualItems()
  const first = inSight[0]?.index ?? 0
  useKeptPlace(box, rows.getTotalSize())

  return (
    <div ref={frame} className={styles.frame}>
      <div ref={box} className={styles.list}>
        <div
          className={styles.grid}
          style={{
            height: rows.getTotalSize(),
            paddingTop: first * ROW_HEIGHT,
            gridTemplateColumns: columns > 1 ? `repeat(${columns}, ${COLUMN_WIDTH}px)` : undefined,
          }}
        >
          <Cards
            channels={channels.slice(first * columns, (first + inSight.length) * columns)}
            joined={joined}
          />
        </div>
        {list.error ? (
          <FailedState
            error={list.error.error}
            label={t('AppComponent.discovery.discoverChannels')}
            onRefresh={list.fetchNext}
          />
        ) : (
          <EndOfList list={list} />
        )}
      </div>
    </div>
  )
}

/** How many cards fit into a row. */
function useColumns(frame: RefObject<HTMLElement | null>): number {
  const [columns, setColumns] = useState(1)
  useLayoutEffect(() => {
    const element = frame.current!
    const count = () => setColumns(Math.max(1, Math.floor(element.clientWidth / COLUMN_WIDTH)))
    count()
    const observer = new ResizeObserver(count)
    observer.observe(element)
    return () => observer.disconnect()
  }, [frame])
  return columns
}

function Cards({ channels, joined }: Pick<ChannelGridProps, 'channels' | 'joined'>) {
  const platforms = usePlatforms()
  const { join, isJoining } = useMembership()
  const [joining, setJoining] = useState<Channel | null>(null)
  function joinFromHere(channel: Channel) {
    if (isJoining) return
    setJoining(channel)
    join(channel, { isElsewhere: true })
  }
  // A stable callback, so that scrolling does not render the cards again.
  const latest = useRef(joinFromHere)
  useLayoutEffect(() => {
    latest.current = joinFromHere
  })
  const onClickJoin = useCallback((channel: Channel) => latest.current(channel), [])
  return channels.map((channel) => (
    <DiscoveryCard
      key={channel.id}
      channel={channel}
      platformList={platforms.data}
      isJoined={joined.has(channel.id)}
      isJoiningChannel={isJoining && joining?.id === channel.id}
      onClickJoin={onClickJoin}
    />
  ))
}
