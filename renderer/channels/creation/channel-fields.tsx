/** The fields of the form for a new channel. */
import { useEffect, useRef } from 'react'

import { t } from '../../texts/texts.ts'
import {
  Checkbox,
  InputLabel,
  NameInput,
  RadioButton,
  RadioGroup,
  TextArea,
} from '../../widgets/screen/screen.ts'
import styles from './creation.module.css'

interface TextFieldProps {
  value: string
  onChange(text: string): void
}

interface ChannelNameInputProps extends TextFieldProps {
  label?: string
  placeholder?: string
  maxLength: number
  /** Explains what these channels are for. */
  tooltip?: string
  errorMessage: string | null
}

export function ChannelNameInput(props: ChannelNameInputProps) {
  const { value, onChange, maxLength, tooltip, placeholder, errorMessage } = props
  const { label = t('AppComponent.channel.input.channelName') } = props
  const field = useRef<HTMLInputElement>(null)
  // After an error the field gets the focus, so that the member can correct the name at once.
  useEffect(() => {
    if (errorMessage) field.current?.focus()
  }, [errorMessage])
  return (
    <NameInput
      ref={field}
      label={label}
      required
      autoFocus
      placeholder={placeholder}
      tooltip={tooltip}
      maxLength={maxLength}
      value={value}
      onChange={onChange}
      error={errorMessage}
    />
  )
}

const DESCRIPTION_LENGTH = 1000

export const DescriptionInput = ({ value, onChange }: TextFieldProps) => (
  <TextArea
    textAreaLabel={t('AppComponent.channel.input.description')}
    rows={4}
    maxLength={DESCRIPTION_LENGTH}
    value={value}
    onChange={({ target }) => onChange(target.value)}
  />
)

export const VisibilityInput = ({
  isPublic,
  onChange,
}: {
  isPublic: boolean
  onChange(isPublic: boolean): void
}) => (
  <div>
    <InputLabel required label={t('AppComponent.channel.input.visibility')} />
    <RadioGroup name={t('AppComponent.channel.input.visibility')}>
      <RadioButton
        checked={isPublic}
        onChange={() => onChange(true)}
        label={
          <>
            {t('common.public')}{' '}
            <span className={styles.note}>({t('AppComponent.channel.checkbox.public')})</span>
          </>
        }
      />
      <RadioButton
        checked={!isPublic}
        onChange={() => onChange(false)}
        label={
          <>
            {t('common.private')}{' '}
            <span className={styles.note}>({t('AppComponent.channel.checkbox.private')})</span>
          </>
        }
      />
    </RadioGroup>
  </div>
)

export const ExternalShareInput = ({
  isShared,
  onChange,
}: {
  isShared: boolean
  onChange(isShared: boolean): void
}) => (
  <div>
    <InputLabel label={t('AppComponent.channel.input.shareChannel.kelvoConnect')} />
    <Checkbox
      label={t('AppComponent.channel.input.shareChannel.description')}
      checked={isShared}
      onChange={onChange}
    />
  </div>
)
