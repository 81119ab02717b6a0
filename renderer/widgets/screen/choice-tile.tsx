import clsx from 'clsx'
import { createContext, use } from 'react'
import type { KeyboardEvent, ReactNode } from 'react'

import { CheckIcon } from '../../icons/app/app-icons.ts'
import checkbox from '../app/choices/checkbox.module.css'
import radio from '../app/choices/radio.module.css'
import styles from './choice-tile.module.css'

const SingleChoiceContext = createContext(false)

interface ChoiceTilesProps {
  /** What the member is choosing, for screen readers. */
  label: string
  /** How many tiles fit into a row. All are equally wide. */
  columns: number
  /** Exactly one tile is chosen, as with radio buttons. */
  isSingle?: boolean
  children?: ReactNode
}

/** A choice between large tiles, such as platforms, kinds of devices or weekdays. */
export const ChoiceTiles = ({ label, columns, isSingle = false, children }: ChoiceTilesProps) => (
  <div
    role={isSingle ? 'radiogroup' : 'group'}
    aria-label={label}
    className={styles.tiles}
    style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
    onKeyDown={isSingle ? chooseByArrow : undefined}
  >
    <SingleChoiceContext value={isSingle}>{children}</SingleChoiceContext>
  </div>
)

const steps: Partial<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

function chooseByArrow(event: KeyboardEvent) {
  const step = steps[event.key]
  const tiles = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=radio]:not(:disabled)')]
  const place = tiles.findIndex((tile) => tile === document.activeElement)
  if (!step || place === -1) return
  event.preventDefault()
  const next = tiles[(place + step + tiles.length) % tiles.length]!
  next.focus()
  next.click()
}

interface ChoiceTileProps {
  isChosen: boolean
  onClick(): void
  /** Shows a checkbox, or a radio button's circle, before the name. */
  hasMark?: boolean
  icon?: ReactNode
  /** The name. It is centred when there is nothing else in the tile. */
  children: ReactNode
  /** A second line that explains the choice. */
  description?: ReactNode
  disabled?: boolean
}

/** Use it inside `ChoiceTiles`. */
export function ChoiceTile(props: ChoiceTileProps) {
  const { isChosen, onClick, hasMark = false, icon, children, description, disabled } = props
  const isSingle = use(SingleChoiceContext)
  const isAlone = !hasMark && !icon && !description
  return (
    <button
      type="button"
      role={isSingle ? 'radio' : 'checkbox'}
      aria-checked={isChosen}
      disabled={disabled}
      className={clsx(styles.tile, isAlone && styles.isAlone, description && styles.isTall)}
      onClick={() => onClick()}
    >
      {hasMark && <Mark isSingle={isSingle} isChosen={isChosen} />}
      {icon}
      <span className={styles.texts}>
        <span className={styles.name}>{children}</span>
        {description && <span className={styles.description}>{description}</span>}
      </span>
    </button>
  )
}

const Mark = ({ isSingle, isChosen }: { isSingle: boolean; isChosen: boolean }) =>
  isSingle ? (
    <span className={clsx(radio.radioButton, isChosen && radio.checked)} />
  ) : (
    <span className={clsx(checkbox.checkboxWrapper, isChosen && checkbox.checked)}>
      {isChosen && <CheckIcon size={12} />}
    </span>
  )
