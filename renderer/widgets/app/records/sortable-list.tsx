/*
 * Lets members reorder a horizontal row of items by dragging. `SortableList` owns the drag: it
 * remembers the dragged id, draws a copy of that item in an overlay, and on a drop reports the new
 * order to the parent, which must pass it back as `items`. `SortableItem` registers an element
 * under its id and shares the drag listeners through a context, from which `DragHandle` takes
 * them. An item's `id` must therefore match the one in `items`.
 */
import {
  closestCenter,
  defaultDropAnimationSideEffects,
  DndContext,
  DragOverlay,
  KeyboardSensor,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import type { DragEndEvent, UniqueIdentifier } from '@dnd-kit/core'
import { restrictToHorizontalAxis, restrictToParentElement } from '@dnd-kit/modifiers'
import {
  arrayMove,
  horizontalListSortingStrategy,
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
} from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import clsx from 'clsx'
import { createContext, Fragment, use, useLayoutEffect, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import styles from './sortable-list.module.css'

interface SortableListProps<Item extends { id: UniqueIdentifier }> {
  /** In the displayed order. The list itself stores no order, so update them in `onChange`. */
  items: readonly Item[]
  onChange(items: Item[]): void
  /** Usually returns a `SortableList.Item` that contains a `SortableList.DragHandle`. */
  renderItem(item: Item): ReactNode
}

/** A row of tags that members reorder with the pointer or the arrow keys. */
export function SortableList<Item extends { id: UniqueIdentifier }>(props: SortableListProps<Item>) {
  const { items, onChange, renderItem } = props
  const [draggedId, setDraggedId] = useState<UniqueIdentifier | null>(null)
  // Undefined while nothing is dragged, which leaves the overlay empty.
  const dragged = items.find(({ id }) => id === draggedId)
  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  )

  function drop({ active, over }: DragEndEvent) {
    // Comes before the early return, so the drag also ends when the order stays the same.
    setDraggedId(null)
    // There is no target, or the item was dropped on its own place: the parent hears nothing.
    if (!over || over.id === active.id) return
    const placeOf = (searched: UniqueIdentifier) => items.findIndex(({ id }) => id === searched)
    // Moves the item to the target's place and shifts those between. With Version, Platform,
    // Configuration, Date, dropping Version on Configuration moves index 0 to 2 and gives
    // Platform, Configuration, Version, Date. The parent gets a new array, and `items` stays
    // untouched.
    onChange(arrayMove([...items], placeOf(active.id), placeOf(over.id)))
  }

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      modifiers={[restrictToHorizontalAxis, restrictToParentElement]}
      onDragStart={({ active }) => setDraggedId(active.id)}
      onDragEnd={drop}
      onDragCancel={() => setDraggedId(null)}
    >
      <SortableContext items={[...items]} strategy={horizontalListSortingStrategy}>
        <div role="application" className={styles.list}>
          {items.map((item, index) => (
            <Fragment key={item.id}>
              {index > 0 && <span className={styles.separator}>-</span>}
              {renderItem(item)}
            </Fragment>
          ))}
        </div>
      </SortableContext>
      <SortableOverlay>{dragged && renderItem(dragged)}</SortableOverlay>
    </DndContext>
  )
}

/**
 * Keeps the original as faint as `SortableItem` makes it during the drag, until the copy has
 * landed.
 */
const dropAnimation = {
  sideEffects: defaultDropAnimationSideEffects({ styles: { active: { opacity: '0.4' } } }),
}

/** The copy of the item that follows the pointer during a drag. */
export const SortableOverlay = ({ children }: { children?: ReactNode }) => (
  <DragOverlay dropAnimation={dropAnimation}>{children}</DragOverlay>
)

type Handle = Pick<ReturnType<typeof useSortable>, 'attributes' | 'listeners' | 'setActivatorNodeRef'>

/**
 * Empty by default, so a handle outside an item still renders, but drags nothing.
 */
const HandleContext = createContext<Partial<Handle>>({})

interface SortableItemProps {
  id: UniqueIdentifier
  children?: ReactNode
  className?: string
}

export function SortableItem({ id, children, className }: SortableItemProps) {
  const sortable = useSortable({ id })
  // The style below uses just the translation of `transform` and drops its scale, so tags of
  // different widths are not stretched while they change places.
  const { setNodeRef, transform, transition, isDragging } = sortable
  return (
    <HandleContext value={sortable}>
      <div
        ref={setNodeRef}
        className={clsx(styles.item, className)}
        style={{
          opacity: isDragging ? 0.4 : undefined,
          transform: CSS.Translate.toString(transform),
          transition,
        }}
      >
        {children}
      </div>
    </HandleContext>
  )
}

/**
 * Two columns of three dots. With a radius of 1 they reach x = 5 and y = 8, exactly the size of
 * the view box.
 */
const dots = [1, 4].flatMap((x) => [1, 4, 7].map((y) => <circle key={`${x} ${y}`} cx={x} cy={y} r="1" />))

/** When an item contains a handle, only the handle drags it. Its title is taken from the item's text. */
export function DragHandle() {
  const { attributes, listeners, setActivatorNodeRef } = use(HandleContext)
  const handle = useRef<HTMLButtonElement>(null)
  // Has no dependency list, so the title is read again after each render of the handle. React sets
  // refs before layout effects, so the button exists here. In an item with the text "Version" the
  // title becomes "Move Version".
  useLayoutEffect(() => {
    const button = handle.current!
    button.title = `Move ${button.parentElement?.textContent}`
  })
  return (
    <button
      type="button"
      {...attributes}
      {...listeners}
      ref={(element) => {
        // One element serves two refs: the local one for the title, and the one by which dnd-kit
        // knows the element that starts the drag.
        handle.current = element
        setActivatorNodeRef?.(element)
      }}
      className={styles.handle}
    >
      <svg width="5" height="8" viewBox="0 0 5 8" fill="white" fillOpacity="0.4" aria-hidden>
        {dots}
      </svg>
    </button>
  )
}

// Attached to the function, so that importing `SortableList` is enough to write a `renderItem`.
SortableList.Item = SortableItem
SortableList.DragHandle = DragHandle
