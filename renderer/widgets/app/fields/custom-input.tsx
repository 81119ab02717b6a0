/*
 * Renders a password field whose text and visibility both belong to the parent. Typing goes out
 * through onChange and a press on the toggle through onToggleVisibility; the field changes when
 * the parent passes new props. Its id comes from useFieldId, so that a label in the surrounding
 * field can refer to the same input.
 */
import clsx from 'clsx'

import { PasswordInputHideIcon, PasswordInputShowIcon } from '../../../icons/app/app-icons.ts'
import { useFieldId } from '../../corelib/fields/field-id.ts'
import { ButtonStyles } from '../button-styles.ts'
import { InputGroup } from './input-group.tsx'
import { InputStyles } from './input.tsx'

interface PasswordProps {
  visible: boolean
  disabled?: boolean
  value: string
  toggleButtonTitle?: string
  onChange(text: string): void
  onToggleVisibility?(): void
}

function Password(props: PasswordProps) {
  const { visible, disabled, value, toggleButtonTitle, onChange, onToggleVisibility } = props
  // The icon shows what a press will do, not the current state: visible text gets the hide icon.
  const Icon = visible ? PasswordInputHideIcon : PasswordInputShowIcon
  return (
    <InputGroup disabled={disabled}>
      <input
        id={useFieldId()}
        className={InputStyles.input}
        type={visible ? 'text' : 'password'}
        spellCheck={false}
        disabled={disabled}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      {onToggleVisibility && (
        <button
          type="button"
          className={clsx(ButtonStyles.button, ButtonStyles.seamless)}
          title={toggleButtonTitle}
          onClick={onToggleVisibility}
        >
          <Icon size={16} />
        </button>
      )}
    </InputGroup>
  )
}

export const CustomInput = { Password }
