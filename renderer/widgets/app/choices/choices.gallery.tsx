/*
 * Shows the checkboxes, radios and switches of both the app kit and the core kit on one gallery
 * page, each in its main states. Two pieces of state drive the live examples, and several controls
 * share each piece, so clicking one moves the others too. The remaining examples have fixed props
 * and do not react.
 */
import { useState } from 'react'

import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { Checkbox as CoreCheckbox, CheckboxNotFullClickable } from '../../corelib/choices/checkbox.tsx'
import { RadioButton } from '../../corelib/choices/radio-button.tsx'
import { Checkbox, CheckboxIndeterminate, CheckboxLoadingValue } from './checkbox.tsx'
import { Radio, RadioGroup } from './radio.tsx'
import { Switch } from './switch.tsx'

/**
 * Pairs each caption with a checkbox value. Without as const, the pairs would widen to arrays that
 * mix names and values, and the destructured value would no longer fit the checkbox. Keep loading
 * last: the disabled examples take slice(0, 3), which is meant to leave out just that entry.
 */
const boxes = [
  ['off', false],
  ['checked', true],
  ['partly', CheckboxIndeterminate],
  ['loading', CheckboxLoadingValue],
] as const

/**
 * Each text serves as label, React key and selected value at once, so the entries must differ from
 * each other.
 */
const builds = ['New version', 'Use existing version']

export default function ChoicesPage() {
  // Shared by the app radios and the core radio buttons below, so choosing in one set also changes
  // the other. The first build starts out chosen.
  const [build, setBuild] = useState(builds[0])
  // Shared by the two labelled core checkboxes that have a handler and by the switches that have
  // one. The switch captioned off shows the inverse, so it and its neighbour always stand opposite
  // each other.
  const [isOn, setIsOn] = useState(true)
  // The switch that is on and disabled has no change handler, so it passes readOnly; React
  // otherwise warns about a checked input without onChange.
  return (
    <>
      <Section title="Checkbox">
        <Row>
          {boxes.map(([name, value]) => (
            <Example key={name} name={name}>
              <Checkbox value={value} aria-label={name} />
            </Example>
          ))}
          {boxes.slice(0, 3).map(([name, value]) => (
            <Example key={name} name={`${name}, disabled`}>
              <Checkbox value={value} aria-label={name} disabled />
            </Example>
          ))}
        </Row>
        <Row>
          <Example name="with a label">
            <CoreCheckbox label="Encrypted build?" checked={isOn} onChange={setIsOn} />
          </Example>
          <Example name="partly">
            <CoreCheckbox label="All platforms" indeterminate />
          </Example>
          <Example name="disabled">
            <CoreCheckbox label="Error (0)" disabled />
          </Example>
          <Example name="only box and words take clicks">
            <CheckboxNotFullClickable label="Remember" checked={isOn} onChange={setIsOn} />
          </Example>
        </Row>
      </Section>
      <Section title="Radio">
        <RadioGroup name="Choice">
          {builds.map((label) => (
            <Radio key={label} label={label} checked={label === build} onClick={() => setBuild(label)} />
          ))}
          <Radio label="Disabled" disabled />
          <Radio label="Chosen, disabled" checked disabled />
        </RadioGroup>
        <Row>
          {builds.map((label) => (
            <Example key={label} name="RadioButton">
              <RadioButton label={label} checked={label === build} onChange={() => setBuild(label)} />
            </Example>
          ))}
          <Example name="disabled">
            <RadioButton label="Disabled" checked isDisabled />
          </Example>
        </Row>
      </Section>
      <Section title="Switch">
        <Row>
          <Example name="off">
            <Switch checked={!isOn} onChange={() => setIsOn(!isOn)} aria-label="Off" />
          </Example>
          <Example name="on">
            <Switch checked={isOn} onChange={() => setIsOn(!isOn)} aria-label="On" />
          </Example>
          <Example name="disabled">
            <Switch disabled aria-label="Disabled" />
          </Example>
          <Example name="on, disabled">
            <Switch checked disabled readOnly aria-label="On, disabled" />
          </Example>
          <Example name="with a label">
            <Switch label="Auto update" checked={isOn} onChange={() => setIsOn(!isOn)} />
          </Example>
        </Row>
      </Section>
    </>
  )
}
