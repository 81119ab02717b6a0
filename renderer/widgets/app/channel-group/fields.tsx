/*
 * Renders a name field, a description field and a search bar. The owner holds the text: it comes
 * in as value and goes back through onChange, and nothing here keeps a copy. The two form fields
 * also take an error message, which they wrap in ErrorMessage. The search bar puts its input in a
 * form, so that Enter arrives as the form's submit event and is handed on to onSubmit.
 */
import clsx from 'clsx'
import type { ChangeEventHandler, FormEvent } from 'react'

import { SearchIconOutline } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { FormGroup } from '../fields/form-group.tsx'
import { InputGroup, InputGroupStyles } from '../fields/input-group.tsx'
import { ErrorMessage, Input, InputLabel, InputStyles } from '../fields/input.tsx'
import { TextArea } from '../fields/text-area.tsx'
import styles from './channel-group.module.css'

/**
 * Feeds both the counter in the label and the input's own maxLength, so the two limits cannot
 * drift apart.
 */
const NAME_LENGTH = 65

interface FieldProps<Element> {
  value: string
  onChange: ChangeEventHandler<Element>
  errorMessage?: string
}

/**
 * An undefined or empty errorMessage counts as no error: it adds neither the error style nor the
 * helper text. The counter takes value.length, which counts UTF-16 units as the native maxLength
 * does, so most emoji use up two of the 65.
 */
export const InputGroupName = ({ value, onChange, errorMessage }: FieldProps<HTMLInputElement>) => (
  <FormGroup>
    <Input
      inputLabel={
        <InputLabel
          label={t('ChannelGroup.input.label.name')}
          required
          count={value.length}
          maxLength={NAME_LENGTH}
        />
      }
      inputProps={{
        value,
        onChange,
        required: true,
        maxLength: NAME_LENGTH,
        placeholder: t('ChannelGroup.input.placeholder.name'),
        className: clsx(errorMessage && InputStyles.hasError),
      }}
      helperText={errorMessage && <ErrorMessage message={errorMessage} />}
    />
  </FormGroup>
)

/**
 * Sets no maximum length and shows no counter, unlike the name field.
 */
export const InputGroupDescription = (props: FieldProps<HTMLTextAreaElement>) => (
  <FormGroup>
    <TextArea
      textAreaLabel={t('ChannelGroup.input.label.description')}
      placeholder={t('ChannelGroup.input.placeholder.description')}
      value={props.value}
      onChange={props.onChange}
      errorMessage={props.errorMessage && <ErrorMessage message={props.errorMessage} />}
    />
  </FormGroup>
)

interface SearchBarProps {
  value: string
  onChange: ChangeEventHandler<HTMLInputElement>
  /**
   * Doubles as the accessible name of the input, which has no visible label.
   */
  placeholder?: string
  disabled?: boolean
  onSubmit?(): void
}

/** Searches when the member presses Enter. */
export function SearchBar({ value, onChange, placeholder, disabled = false, onSubmit }: SearchBarProps) {
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    // Checked after preventDefault, so a disabled bar still suppresses the native submit.
    if (!disabled) onSubmit?.()
  }
  return (
    <form className={styles.search} onSubmit={submit}>
      <InputGroup disabled={disabled} className={InputGroupStyles.height36px}>
        <input
          className={InputStyles.input}
          spellCheck={false}
          aria-label={placeholder}
          placeholder={placeholder}
          value={value}
          onChange={onChange}
          disabled={disabled}
        />
        <SearchIconOutline size={16} className={styles.searchIcon} />
      </InputGroup>
    </form>
  )
}
