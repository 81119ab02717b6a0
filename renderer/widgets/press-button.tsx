import type { ComponentProps, MouseEvent } from 'react'

/** What lay under the pointer when a click, or the first one of a double click, began. */
let pressedFirst: { button: Element | null; name: string } = { button: null, name: '' }

const buttonOf = (target: EventTarget | null) => (target instanceof Element ? target.closest('button') : null)
const nameOf = (button: Element | null) => `${button?.textContent} ${button?.getAttribute('title')}`

window.addEventListener(
  'mousedown',
  ({ detail, target }) => {
    if (detail > 1) return
    const button = buttonOf(target)
    pressedFirst = { button, name: nameOf(button) }
  },
  { capture: true, passive: true },
)

/** Whether a double click has begun on something else, or on this button when it still did something else. */
const isMeantForAnother = ({ detail, currentTarget: button }: MouseEvent): boolean =>
  detail > 1 && (button !== pressedFirst.button || nameOf(button) !== pressedFirst.name)

interface PressButtonProps extends ComponentProps<'button'> {
  /** It shows its own work: nothing to press, but it keeps the focus. */
  isBusy?: boolean
}

/**
 * The element of every button that begins something. "Stop" may take the place of "Start" within a double click:
 * the second press belongs to the first, and never reaches it. Nor does a key that is held down.
 */
export const PressButton = ({
  isBusy = false,
  disabled = false,
  onClick,
  onKeyDown,
  ...others
}: PressButtonProps) => (
  <button
    type="button"
    aria-disabled={isBusy || undefined}
    {...others}
    disabled={disabled && !isBusy}
    onClick={(event) => {
      // As with a disabled button, nothing around it hears of the press.
      if (isBusy || isMeantForAnother(event)) event.stopPropagation()
      else onClick?.(event)
    }}
    onKeyDown={(event) => {
      if (event.repeat && event.key === 'Enter') event.preventDefault()
      onKeyDown?.(event)
    }}
  />
)
