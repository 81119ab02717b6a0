/*
 * A search field that also steps through matches, with a counter such as "3/12" and two arrow
 * buttons. It finds nothing itself: `useSearchText` manages the typed text, while the parent
 * supplies the counts and moves between matches in `onClickUp` and `onClickDown`. Enter takes the
 * same path as the lower arrow.
 */
import './search-input-navigator.css'
import type { ChangeEvent, FocusEventHandler, KeyboardEvent, ReactNode } from 'react'

import { ChevronIcon, Direction, SearchIconOutline } from '../../../icons/core/core-icons.ts'
import { Button } from '../button.tsx'
import { Input } from '../fields/form-input.tsx'
import type { SteppedEvent } from '../fields/form-input.tsx'
import { searchWord } from './search-input.tsx'
import { useSearchText } from './search-text.ts'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

interface SearchInputNavigatorProps {
  value?: string
  search?(text: string): void
  onChange?(event: ChangeEvent<HTMLInputElement> | SteppedEvent): void
  onBlur?: FocusEventHandler<HTMLInputElement>
  label?: ReactNode
  placeholder?: string
  disabled?: boolean
  isLoading?: boolean
  className?: string
  /**
   * Shows the counter and arrows. Pass `totalMatch` and `currentMatchIndex` along with it, because
   * the counter prints both as they are, even when undefined.
   */
  hasMatches?: boolean
  totalMatch?: number
  /** Counted from 1. */
  currentMatchIndex?: number
  onClickUp?(): void
  onClickDown?(): void
}

/** Searches within a list. Enter moves to the next match. */
export function SearchInputNavigator(props: SearchInputNavigatorProps) {
  // Without a label, the placeholder also serves as the accessible name of the field.
  const { label, placeholder = searchWord(), disabled = false, isLoading, onClickDown } = props
  const { text, changeText } = useSearchText(props)

  // Runs when a key is released, so holding Enter moves on only once. Propagation is stopped for
  // every key, not just Enter, so React handlers further up do not see key releases from this
  // field. Enter in an empty field does nothing.
  function goOn(event: KeyboardEvent) {
    event.stopPropagation()
    if (event.key === 'Enter' && text !== '') onClickDown?.()
  }

  // Loading also disables the field, so nothing can be typed until it ends.
  return (
    <Input
      label={label}
      aria-label={label ? undefined : placeholder}
      placeholder={placeholder}
      className={props.className}
      icon={isLoading ? <ThreeDotsLoading loadingSize="sm" /> : <SearchIconOutline size={16} />}
      value={text}
      disabled={disabled || isLoading}
      onChange={changeText}
      onKeyUp={goOn}
      onBlur={props.onBlur}
      suffixText={props.hasMatches && <Navigation {...props} />}
    />
  )
}

/**
 * The arrows stay active at the first and the last match. Whether to wrap around or stop there is
 * up to the parent.
 */
function Navigation(props: SearchInputNavigatorProps) {
  const { currentMatchIndex, totalMatch, onClickUp, onClickDown } = props
  const arrow = (direction: Direction) => (
    <ChevronIcon iconDirection={direction} size={14} useDefaultColor={false} />
  )
  const look = { buttonVariant: 'link', buttonSize: 'small' } as const
  return (
    <span className="searchNavigator">
      <span>{`${currentMatchIndex}/${totalMatch}`}</span>
      <Button {...look} title="Previous match" icon={arrow(Direction.up)} onClick={() => onClickUp?.()} />
      <Button {...look} title="Next match" icon={arrow(Direction.down)} onClick={() => onClickDown?.()} />
    </span>
  )
}
