import { useEffect, useEffectEvent, useId, useImperativeHandle, useRef, useState } from 'react'
import type { ReactNode, Ref } from 'react'

import { dayjs } from '../../foundation/dates/dates.ts'
import type { DateInput, Dayjs } from '../../foundation/dates/dates.ts'
import { CalendarIcon } from '../../icons/core/core-icons.ts'
import { DatePicker } from './date-picker.tsx'
import { Input } from './form-input.tsx'
import { anchorStyle, openByKey, Popup } from './popup.tsx'

export interface DatePickerInputHandle {
  clearDate(): void
  openDatePicker(): void
}

interface DatePickerInputProps {
  label?: ReactNode
  placeholder?: string
  errorMessage?: ReactNode
  required?: boolean
  disabled?: boolean
  className?: string
  /** Of the field's text, and of what `onSelectDate` receives. */
  dateFormat: string
  minimumDate?: DateInput
  maximumDate?: DateInput
  /** Chosen whenever no other day is. */
  defaultSelectedDate?: DateInput
  /** Brings the field to the top of the view when the calendar opens. */
  scrollOnOpen?: boolean
  onSelectDate(day: string): void
  ref?: Ref<DatePickerInputHandle>
}

/** A field that opens a calendar. */
export function DatePickerInput(props: DatePickerInputProps) {
  const { dateFormat, minimumDate, maximumDate, defaultSelectedDate, scrollOnOpen, onSelectDate, ref } = props
  const { label, placeholder, errorMessage, required, disabled, className } = props
  const [picked, setPicked] = useState<Dayjs | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  const field = useRef<HTMLDivElement>(null)
  const name = useId()

  const defaultDay = defaultSelectedDate ? dayjs(defaultSelectedDate) : null
  const day = picked ?? defaultDay

  // The default counts as chosen, at the start and after each `clearDate`.
  const report = useEffectEvent((chosen: Dayjs) => onSelectDate(chosen.format(dateFormat)))
  const defaultMs = picked ? undefined : defaultDay?.valueOf()
  useEffect(() => {
    if (defaultMs !== undefined) report(dayjs(defaultMs))
  }, [defaultMs])

  useEffect(() => {
    if (isOpen && scrollOnOpen) field.current?.scrollIntoView({ behavior: 'smooth', block: 'start' })
  }, [isOpen, scrollOnOpen])

  useImperativeHandle(ref, () => ({
    clearDate() {
      setIsOpen(false)
      setPicked(null)
    },
    openDatePicker: () => setIsOpen(true),
  }))

  return (
    <div ref={field} className={className} style={anchorStyle(name)}>
      <Input
        label={label}
        required={required}
        errorMessage={errorMessage}
        placeholder={placeholder}
        disabled={disabled}
        icon={<CalendarIcon size={16} isUseDefaultColor={false} />}
        iconPosition="right"
        readOnly
        value={day?.format(dateFormat) ?? ''}
        onClick={() => setIsOpen(!isOpen)}
        onKeyDown={openByKey(() => setIsOpen(true))}
      />
      {isOpen && !disabled && (
        <Popup anchor={field} name={name} onClose={() => setIsOpen(false)}>
          <DatePicker
            autoFocus
            value={day}
            minimumDate={minimumDate}
            maximumDate={maximumDate}
            onSelectDate={(next) => {
              setIsOpen(false)
              setPicked(next)
              onSelectDate(next.format(dateFormat))
            }}
          />
        </Popup>
      )}
    </div>
  )
}
