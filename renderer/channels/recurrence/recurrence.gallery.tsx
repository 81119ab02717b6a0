import { Frequency } from 'rrule'
import { useState } from 'react'

import { Example, Row, Section } from '../../gallery/sheet.tsx'
import { FormGroup } from '../../widgets/screen/screen.ts'
import { getRecurrenceText, RecurrenceForm } from './recurrence.ts'
import type { Recurrence } from './recurrence.ts'

const rules: Recurrence[] = [
  { freq: Frequency.WEEKLY, interval: 2, byweekday: [0, 2], count: 4 },
  { freq: Frequency.MONTHLY, interval: 3, bymonthday: 15 },
  {
    freq: Frequency.MONTHLY,
    interval: 1,
    bysetpos: -1,
    byweekday: [0, 1, 2, 3, 4],
    until: new Date(2027, 5, 1),
  },
  { freq: Frequency.DAILY, interval: 1 },
]

export default function RecurrenceForms() {
  return (
    <Section title="Recurrence" note="The form, and the rule in words">
      <Row align="start">
        {rules.map((rule, at) => (
          <Shown key={at} rule={rule} />
        ))}
      </Row>
    </Section>
  )
}

function Shown({ rule }: { rule: Recurrence }) {
  const [current, setCurrent] = useState(rule)
  const { repetation, ends } = getRecurrenceText(current)
  return (
    <Example name={`${repetation}. ${ends}`}>
      <FormGroup style={{ width: 432 }}>
        <RecurrenceForm defaultValues={rule} onChange={setCurrent} />
      </FormGroup>
    </Example>
  )
}
