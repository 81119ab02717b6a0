import '../corelib/dropdown.css'
import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { DropdownField } from '../corelib/dropdown-field.tsx'
import type { DropdownProps } from '../corelib/dropdown-field.tsx'
import { DropdownItem as CoreDropdownItem } from '../corelib/dropdown.tsx'
import { FieldIdContext } from '../corelib/field-id.ts'
import { useDropdownMenu } from '../corelib/use-dropdown-menu.ts'
import styles from './input.module.css'
import { ErrorMessage, InputLabel } from './input.tsx'

export { DropdownContent, DropdownLabel, DropdownToggle } from '../corelib/dropdown.tsx'

/** The menu always opens in place, below its toggle. */
export function Dropdown(props: DropdownProps) {
  const { label, required, dropdownContent, isOpen = false, toggle, disabled = false, errorMessage } = props
  const fieldId = useId()
  const isMenuShown = isOpen && !disabled
  const { field, menu, handleKey } = useDropdownMenu({ isOpen, toggle })

  return (
    <div
      className={clsx('dropdownWrapper', props.className)}
      {...{ [CLICK_DATA_ATTRIBUTE]: props.clickData }}
    >
      {label && (
        <FieldIdContext value={fieldId}>
          <InputLabel label={label} required={required} />
        </FieldIdContext>
      )}
      <DropdownField
        {...props}
        id={fieldId}
        isMenuShown={isMenuShown}
        onArrowKey={handleKey}
        reference={field}
      />
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
      {isMenuShown && (
        <div ref={menu} className="dropdownMenuInPlace" onKeyDown={handleKey}>
          {dropdownContent}
        </div>
      )}
    </div>
  )
}

interface DropdownItemProps extends ComponentProps<'button'> {
  isSelected?: boolean
  isDisabled?: boolean
  /** For the row; `className` is for its text. */
  classNameContainer?: string
}

/** In this kit the chosen entry has no check mark. */
export const DropdownItem = ({ classNameContainer, ...props }: DropdownItemProps) => (
  <CoreDropdownItem {...props} containerClassName={classNameContainer} isCheckedVisible={false} />
)
