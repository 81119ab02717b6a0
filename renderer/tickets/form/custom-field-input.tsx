/*
 * Chooses an input by the kind of the field: a date picker, a text or number input, or a select
 * for all other kinds. Text inputs and the date picker work with a string entry, the select with a
 * list of choices. An entry of the wrong shape is shown as empty.
 */
import { useState } from 'react'

import { FormInput, FormatDatePickerInput, SelectInput } from '../../widgets/screen/screen.ts'
import { entryOf, isCreatable, isUnconfigured, toIsoDay } from './ticket-form.ts'
import type { customFieldsOf, FieldChoice, FieldEntry, TicketForm } from './ticket-form.ts'

interface CustomFieldInputProps {
  custom: ReturnType<typeof customFieldsOf>[number]
  entries: TicketForm['entries']
  onChange(entry: FieldEntry): void
}

const DAY = 'DD/MM/YY'

/** The input for a field that the studio has added to its tickets. */
export function CustomFieldInput({ custom, entries, onChange }: CustomFieldInputProps) {
  const { field, kind, isRequired } = custom
  // Kept from the first render, so the earliest date stays the same object while the form is open.
  const [today] = useState(() => new Date())
  const entry = entryOf(field, kind, entries)
  const named = { label: field.name, required: isRequired }
  if (kind === 'date') {
    // False if the entry is no string. Spreading a falsy value adds nothing, so the picker then
    // gets no `defaultSelectedDate` at all.
    const day = typeof entry === 'string' && toIsoDay(entry)
    return (
      <FormatDatePickerInput
        {...named}
        scrollOnOpen
        dateFormat={DAY}
        placeholder={DAY}
        minimumDate={today}
        {...(day && { defaultSelectedDate: day })}
        onSelectDate={onChange}
      />
    )
  }
  // A number is also reported as the typed string, so 12 arrives as "12".
  if (kind === 'string' || kind === 'number') {
    return (
      <FormInput
        {...named}
        type={kind === 'number' ? 'number' : 'text'}
        value={typeof entry === 'string' ? entry : ''}
        onChange={({ target }) => onChange(target.value)}
      />
    )
  }
  const isNumbers = kind === 'array' && field.schema_items === 'number'
  const chosen = typeof entry === 'object' ? entry : []
  return (
    <SelectInput<FieldChoice>
      {...named}
      isMultiSelect={kind === 'array'}
      creatableSelect={isCreatable(field)}
      disabled={isUnconfigured(field)}
      options={(field.allowed_values ?? []).map(({ id, name }) => ({ label: name, value: id }))}
      value={kind === 'array' ? chosen : (chosen[0] ?? null)}
      onChange={(options) => {
        // Gives one shape to all results: null becomes `[]`, a single option `[option]`, and a
        // list stays a list.
        const next = [options ?? []].flat() as FieldChoice[]
        // For a list of numbers, choices that don't read as numbers are dropped: of "3" and "abc"
        // only "3" remains.
        onChange(isNumbers ? next.filter(({ value }) => !Number.isNaN(Number(value))) : next)
      }}
    />
  )
}
