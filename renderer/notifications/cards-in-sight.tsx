import { useVirtualizer } from '@tanstack/react-virtual'
import { useLayoutEffect, useState } from 'react'
import type { ReactElement, RefObject } from 'react'

/** So many are drawn at once without being felt. */
const FEW_CARDS = 100
const USUAL_HEIGHT = 62

interface CardsProps {
  /** The list, which scrolls. */
  list: RefObject<HTMLElement | null>
  cards: readonly ReactElement[]
}

/** Of a long list only the cards in sight are in the page. */
export const Cards = ({ list, cards }: CardsProps) =>
  cards.length > FEW_CARDS ? (
    <CardsInSight list={list} cards={cards} />
  ) : (
    cards.map((card) => <li key={card.key}>{card}</li>)
  )

function CardsInSight({ list, cards }: CardsProps) {
  // The list is known only after the first drawing.
  const [, setIsDrawn] = useState(false)
  useLayoutEffect(() => setIsDrawn(true), [])
  const virtualizer = useVirtualizer({
    count: cards.length,
    getScrollElement: () => list.current,
    getItemKey: (index) => cards[index]!.key!,
    estimateSize: () => USUAL_HEIGHT,
    overscan: 8,
    useFlushSync: false,
  })
  const items = virtualizer.getVirtualItems()
  return (
    <>
      <Spacer height={items[0]?.start ?? 0} />
      {items.map(({ key, index }) => (
        <li key={key} ref={virtualizer.measureElement} data-index={index}>
          {cards[index]}
        </li>
      ))}
      <Spacer height={virtualizer.getTotalSize() - (items.at(-1)?.end ?? 0)} />
    </>
  )
}

const Spacer = ({ height }: { height: number }) => height > 0 && <li aria-hidden style={{ height }} />
