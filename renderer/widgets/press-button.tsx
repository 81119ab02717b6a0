import type { ComponentProps, MouseEvent } from 'react'

/** The button under the pointer at the start of a click, or at the first click of a double click. */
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

/**
 * Whether this is the second half of a double click that began on another button, or on this one while it had another
 * label.
 */
const isMeantForAnother = ({ detail, currentTarget: button }: MouseEvent): boolean =>
  detail > 1 && (button !== pressedFirst.button || nameOf(button) !== pressedFirst.name)

interface PressButtonProps extends ComponentProps<'button'> {
  /** Ignores clicks while its action runs, but keeps the focus, which a disabled button would lose. */
  isBusy?: boolean
}

/**
 * The base of every button that starts something. With a double click on "Start", the second click may hit the "Stop"
 * button that has replaced it. Such a click is ignored, and so are the repeats of a held Enter key.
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
      // As with a disabled button, the click does not reach the elements around it.
      if (isBusy || isMeantForAnother(event)) event.stopPropagation()
      else onClick?.(event)
    }}
    onKeyDown={(event) => {
      if (event.repeat && event.key === 'Enter') event.preventDefault()
      onKeyDown?.(event)
    }}
  />
)
