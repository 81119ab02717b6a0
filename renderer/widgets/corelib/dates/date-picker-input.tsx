import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import type { ReactNode, Ref } from 'react'

import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput, Dayjs } from '../../../foundation/dates/dates.ts'
import { CalendarIcon } from '../../../icons/core/core-icons.ts'
import { PickerBox } from '../../app/dates/picker-field.tsx'
import { DatePicker } from './date-picker.tsx'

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
  /** The format of the field's text, and of the text that `onSelectDate` receives. */
  dateFormat: string
  minimumDate?: DateInput
  maximumDate?: DateInput
  /** Selected whenever no other day is. */
  defaultSelectedDate?: DateInput
  /** Scrolls the field to the top of the view when the calendar opens. */
  scrollOnOpen?: boolean
  onSelectDate(day: string): void
  ref?: Ref<DatePickerInputHandle>
}

/** A field that opens a calendar. */
export function DatePickerInput(props: DatePickerInputProps) {
  const { dateFormat, minimumDate, maximumDate, defaultSelectedDate, scrollOnOpen, ref, ...box } = props
  const [day, setDay] = useState<Dayjs | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  const whole = useRef<HTMLDivElement>(null)

  // Only at the start and after `clearDate`: many owners create a new default date in every render, which must not
  // reset the choice.
  if (!day && defaultSelectedDate) setDay(dayjs(defaultSelectedDate))
  useReportOnce(day, (chosen) => props.onSelectDate(chosen.format(dateFormat)))

  useEffect(() => {
    if (isOpen && scrollOnOpen) whole.current?.scrollIntoView({ behavior: 'smooth', block: 'start' })
  }, [isOpen, scrollOnOpen])

  useImperativeHandle(ref, () => ({
    clearDate() {
      setIsOpen(false)
      setDay(null)
    },
    openDatePicker: () => setIsOpen(true),
  }))

  return (
    <div ref={whole}>
      <PickerBox
        {...box}
        mark={<CalendarIcon size={16} isUseDefaultColor={false} />}
        text={day?.format(dateFormat) ?? ''}
        isOpen={isOpen}
        setIsOpen={setIsOpen}
      >
        <DatePicker
          autoFocus
          value={day}
          minimumDate={minimumDate}
          maximumDate={maximumDate}
          onSelectDate={(next) => {
            setIsOpen(false)
            setDay(next)
          }}
        />
      </PickerBox>
    </div>
  )
}

/** Reports each selected day only once, however often the field renders. */
function useReportOnce(day: Dayjs | null, onChoose: (day: Dayjs) => void) {
  const told = useRef<Dayjs | null>(null)
  const tell = useEffectEvent(onChoose)
  useEffect(() => {
    if (day && day !== told.current) tell(day)
    told.current = day
  }, [day])
}
