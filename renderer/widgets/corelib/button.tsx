import clsx from 'clsx'
import { useId } from 'react'
import type { FocusEvent, MouseEvent, ReactNode } from 'react'

import { Enum, type NameOf } from '../../../shared/core/enum.ts'
import { PopupTooltip } from '../../foundation/overlay/overlay.ts'
import type { TooltipOffset, TooltipPosition } from '../../foundation/overlay/overlay.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { canBeCut } from '../cut-texts/can-be-cut.tsx'
import { PressButton } from '../press-button.tsx'
import styles from './button.module.css'
import { Spinner } from './waiting/spinner.tsx'

export { ButtonStyles } from '../app/button-styles.ts'

export const ButtonVariant = Enum(
  'primary',
  'secondary',
  'destructive',
  'link',
  'text',
  'icon',
  'integration',
)
export type ButtonVariant = NameOf<typeof ButtonVariant>

export const ButtonSize = Enum('small', 'regular', 'large', 'extraLarge')
export type ButtonSize = NameOf<typeof ButtonSize>

export interface ButtonProps {
  buttonVariant?: ButtonVariant
  buttonSize?: ButtonSize
  /** Set it when the caller's class defines the size. */
  isCustomSize?: boolean
  isLoading?: boolean
  /** Replaces "Loading" while the button is loading. */
  loadingLabel?: ReactNode
  disabled?: boolean
  /** For a toggle button: whether it is on. */
  isPressed?: boolean
  /** For a button that expands something below it: whether that is visible. */
  isOpen?: boolean
  children?: ReactNode
  /** Shown before the label, even while the button is loading. */
  icon?: ReactNode
  iconBorder?: boolean
  fixed?: boolean
  className?: string
  buttonLoadingClassName?: string
  onClick?(event: MouseEvent<HTMLButtonElement>): void
  onBlur?(event: FocusEvent<HTMLButtonElement>): void
  /** Renders a link, which ignores `onClick`. */
  href?: string
  target?: string
  clickData?: string
  /** The name of a button that has only an icon. */
  title?: string
  /** The name for screen readers, when several buttons have the same label. Must begin with that label. */
  spokenName?: string
  tooltip?: ReactNode
  tooltipPosition?: TooltipPosition
  tooltipOffset?: TooltipOffset
  tooltipDelayShow?: number
  tooltipType?: string
}

export function Button(props: ButtonProps) {
  const tooltipId = useId()
  const { tooltip, tooltipPosition, tooltipOffset, tooltipDelayShow, tooltipType } = props
  return (
    <>
      {props.href === undefined ? (
        <PlainButton {...props} tooltipId={tooltipId} />
      ) : (
        <LinkButton {...props} tooltipId={tooltipId} />
      )}
      {tooltip && (
        <PopupTooltip
          id={tooltipId}
          className={styles.popupTooltip}
          place={tooltipPosition}
          offset={tooltipOffset}
          delayShow={tooltipDelayShow}
          type={tooltipType}
        >
          {tooltip}
        </PopupTooltip>
      )}
    </>
  )
}

function PlainButton({ tooltipId, ...props }: ButtonProps & { tooltipId: string }) {
  const { disabled = false, isLoading = false, icon, iconBorder = true, children, onClick, onBlur } = props
  const classes = clsx(
    lookOf(props),
    props.fixed && styles.fixedWidth,
    icon && !children && styles.iconOnly,
    icon && !iconBorder && styles.iconWithoutBorder,
    props.className,
  )
  return (
    <PressButton
      {...attributesOf(props, tooltipId)}
      className={classes}
      disabled={disabled}
      isBusy={isLoading}
      onClick={onClick}
      onBlur={onBlur}
    >
      <Content {...props} />
    </PressButton>
  )
}

function LinkButton({ tooltipId, ...props }: ButtonProps & { tooltipId: string }) {
  const { href, target, disabled, isLoading, className } = props
  const isOff = disabled || isLoading
  return (
    <a
      {...attributesOf(props, tooltipId)}
      className={clsx(lookOf(props), className)}
      href={href}
      target={target}
      rel={target === '_blank' ? 'noreferrer' : undefined}
      aria-disabled={isOff}
      onClick={isOff ? (event) => event.preventDefault() : undefined}
    >
      <Content {...props} />
    </a>
  )
}

function Content({ isLoading, loadingLabel, buttonLoadingClassName, icon, children }: ButtonProps) {
  return (
    <>
      {isLoading &&
        (loadingLabel ?? (
          <span className={clsx(styles.loadingIcon, buttonLoadingClassName)}>
            <Spinner size="sm" className="muted" />
            Loading
          </span>
        ))}
      {icon}
      {!isLoading && canBeCut(children)}
    </>
  )
}

function lookOf(props: ButtonProps): string {
  const { buttonVariant = ButtonVariant.primary, buttonSize = ButtonSize.regular, isCustomSize } = props
  return clsx(
    styles.button,
    isCustomSize ? styles.customSize : styles[buttonSize],
    styles[buttonVariant],
    (props.disabled || props.isLoading) && styles.disabled,
    props.icon && props.children && styles.textWithIcon,
  )
}

const attributesOf = (
  { clickData, title, spokenName, isPressed, isOpen }: ButtonProps,
  tooltipId: string,
) => ({
  'aria-label': spokenName,
  'aria-pressed': isPressed,
  'aria-expanded': isOpen,
  'data-tip': '',
  'data-for': tooltipId,
  [CLICK_DATA_ATTRIBUTE]: clickData,
  title,
})
