/*
 * Holds a two-digit number as text, which may be empty while it is being edited. Typing, leaving
 * the field and the two step buttons all set this one text, and an effect reports it to the owner.
 * Limits are applied in two ways: typing outside them is refused, while leaving the field moves
 * the number inside and pads it.
 */
import clsx from 'clsx'
import { useEffect, useEffectEvent, useState } from 'react'

import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'
import { useFieldId } from '../../corelib/fields/field-id.ts'
import styles from './time-input.module.css'

interface TimeInputProps {
  /** The name for screen readers, if there is no label. */
  name?: string
  min: number
  max: number
  /**
   * Read on the first render only; a later change of it does not reach the field.
   */
  initialValue: string
  /** Called with the field's text after every change, and once at the start. */
  onChange(text: string): void
}

const pad = (value: number): string => String(value).padStart(2, '0')

/** Two digits of a time. An edit outside the limits is refused. */
export function TimeInput({ name, min, max, initialValue, onChange }: TimeInputProps) {
  const [text, setText] = useState(initialValue)
  // Empty text becomes 0, so a step up from an empty field gives "01".
  const value = Number(text)
  const canGoUp = value + 1 <= max
  const canGoDown = value - 1 >= min

  // Calls the newest `onChange` without making it a dependency, so an owner that passes a new
  // function in every render does not cause extra reports.
  const report = useEffectEvent(onChange)
  useEffect(() => report(text), [text])

  function edit(next: string) {
    // The maximum sets the length: 59 allows two digits, so "007" is refused although its value is
    // small.
    const isNumber = /^\d*$/.test(next) && next.length <= String(max).length
    // Empty text must pass, or the field could not be cleared before typing.
    const isInside = next === '' || (Number(next) >= min && Number(next) <= max)
    if (isNumber && isInside) setText(next)
  }

  return (
    <span className={styles.timeInput}>
      <input
        id={useFieldId()}
        aria-label={name}
        inputMode="numeric"
        placeholder="--"
        value={text}
        onChange={({ target }) => edit(target.value)}
        onBlur={() => setText(pad(Math.min(max, Math.max(min, value))))}
      />
      <span className={styles.steps}>
        <button
          type="button"
          title="Later"
          className={clsx(!canGoUp && styles.notAllowed)}
          onClick={() => canGoUp && setText(pad(value + 1))}
        >
          <ChevronIcon size={12} useDefaultColor={false} iconDirection={Direction.up} />
        </button>
        <button
          type="button"
          title="Earlier"
          disabled={!canGoDown}
          onClick={() => canGoDown && setText(pad(value - 1))}
        >
          <ChevronIcon size={12} useDefaultColor={false} iconDirection={Direction.down} />
        </button>
      </span>
    </span>
  )
}
