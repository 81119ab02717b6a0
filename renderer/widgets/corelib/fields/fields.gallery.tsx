/*
 * Shows the field components side by side in their typical states, grouped into sections for the
 * app kit, the core kit, search and passwords. Three components are called Input in their own
 * modules, so two are imported as AppInput and FieldInput, while the plain name belongs to the
 * form field. The page owns the state and hands it to the live samples, so they can be typed into;
 * the other samples have fixed values. Each Section holds a Row, which lays its children out as a
 * grid.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { Section } from '../../../gallery/sheet.tsx'
import { CustomInput } from '../../app/fields/custom-input.tsx'
import { InputGroup, InputGroupStyles } from '../../app/fields/input-group.tsx'
import {
  ErrorMessage,
  Input as AppInput,
  InputContainer,
  InputLabel,
  InputStyles,
} from '../../app/fields/input.tsx'
import { SearchBar } from '../../app/fields/search-bar.tsx'
import { SearchInput as AppSearchInput } from '../../app/fields/search-input.tsx'
import { TextArea as AppTextArea } from '../../app/fields/text-area.tsx'
import { ShownAs } from '../../shown-as.tsx'
import { Input as FieldInput, InputLabel as FieldLabel } from './field.tsx'
import { Input } from './form-input.tsx'
import { highlightText, HighlightMatchColor } from '../search/highlight-text.tsx'
import { PasswordTooltip } from './password-tooltip.tsx'
import { SearchInputNavigator } from '../search/search-input-navigator.tsx'
import { SearchInput } from '../search/search-input.tsx'
import { TextArea } from './text-area.tsx'

/**
 * Stands in for handlers that have nothing to do. React warns about a value without onChange
 * unless the field is read-only, and with this handler the fixed value simply stays, so the sample
 * for "Summary is required" remains empty while its message is shown.
 */
const nothing = () => {}

/**
 * One grid cell. The extra div becomes the grid item, so the component inside is laid out as in a
 * normal block and not directly by the grid.
 */
const Field = ({ children }: { children: ReactNode }) => <div>{children}</div>

/**
 * Fits as many columns as the width allows, each at least 240px wide with 24px between them. At
 * 1000px, three columns need 768px and four would need 1032px, so there are three, stretched to
 * about 317px each. Aligning to the start keeps a short field from being stretched to the height
 * of a tall neighbour, such as a text area.
 */
const columns = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(240px, 1fr))',
  alignItems: 'start',
  gap: '20px 24px',
}

/**
 * Shared by all four sections, so their columns follow the same rule.
 */
const Row = ({ children }: { children: ReactNode }) => <div style={columns}>{children}</div>

/**
 * Hover and focus samples are wrapped in ShownAs, which is told the state and the part to show.
 * The samples in the password section use their value as the React key, so the values in that list
 * must stay different from one another.
 */
export default function FieldsPage() {
  // One text for all live samples except the speed field. Typing in one of them changes the others
  // too, and the clear icon of "Summary" empties them together. The initial "Nightly" has 7
  // characters, so the counter of "Summary" starts at "7 / 80".
  const [text, setText] = useState('Nightly')
  // Kept as a string because target.value is one, for typing as well as for the step buttons. It
  // starts below the maximum of 50, which leaves room to step in both directions.
  const [speed, setSpeed] = useState('40')
  // Needed for CustomInput.Password alone, whose visibility is set from outside. The password
  // samples of the core kit remember it themselves.
  const [isVisible, setIsVisible] = useState(false)
  // Asks for no more than target.value, so the same function accepts the events of inputs and text
  // areas as well as the reduced event that the step buttons send.
  const change = ({ target }: { target: { value: string } }) => setText(target.value)
  return (
    <>
      <Section title="App kit" note="The label names the field; the counter stands at its end.">
        <Row>
          <Field>
            <AppInput
              inputLabel={<InputLabel label="Empty" />}
              inputProps={{ placeholder: 'Enter version name' }}
            />
          </Field>
          <Field>
            <ShownAs state="hover" part="input">
              <AppInput
                inputLabel={<InputLabel label="Hover" />}
                inputProps={{ value: 'Release candidates', readOnly: true }}
              />
            </ShownAs>
          </Field>
          <Field>
            <ShownAs state="focus" part="input">
              <AppInput
                inputLabel={<InputLabel label="Focus" />}
                inputProps={{ value: 'Release candidates', readOnly: true }}
              />
            </ShownAs>
          </Field>
          <Field>
            <AppInput
              inputLabel={
                <InputLabel
                  label="Channel name"
                  required
                  count={text.length}
                  maxLength={80}
                  tooltip="Members see this name in their list."
                />
              }
              inputProps={{ value: text, onChange: change, maxLength: 80 }}
            />
          </Field>
          <Field>
            <AppInput
              inputLabel={<InputLabel label="Channel name" required />}
              inputProps={{ value: 'Nightly', readOnly: true, className: InputStyles.hasError }}
              helperText={<ErrorMessage message="This name is already taken." />}
            />
          </Field>
          <Field>
            <AppInput
              inputLabel={<InputLabel label="Disabled" />}
              inputProps={{ value: 'Ferrow Isle', readOnly: true }}
              disabled
            />
          </Field>
          <Field>
            <InputLabel label="Folder, 36" />
            <InputGroup onClick={nothing} className={InputGroupStyles.height36px}>
              D:\builds\ferrow\nightly
            </InputGroup>
          </Field>
          <Field>
            <InputContainer inputLabel={<InputLabel label="Password" />}>
              <CustomInput.Password
                visible={isVisible}
                value={text}
                onChange={setText}
                toggleButtonTitle="Show or hide"
                onToggleVisibility={() => setIsVisible(!isVisible)}
              />
            </InputContainer>
          </Field>
          <Field>
            <AppTextArea textAreaLabel="Release notes" value={text} onChange={change} maxLength={200} />
          </Field>
        </Row>
      </Section>
      <Section title="Core kit">
        <Row>
          <Field>
            <Input
              label="Summary"
              required
              value={text}
              onChange={change}
              maxLength={80}
              clearText={() => setText('')}
            />
          </Field>
          <Field>
            <Input label="Summary" required value="" onChange={nothing} errorMessage="Summary is required" />
          </Field>
          <Field>
            <Input
              label="Number with unit"
              type="number"
              unitHelper="MB/s"
              max={50}
              value={speed}
              onChange={({ target }) => setSpeed(target.value)}
            />
          </Field>
          <Field>
            <Input label="Disabled" disabled value="Ferrow Isle" onChange={nothing} />
          </Field>
          <Field>
            <Input
              label="Password"
              type="password"
              value={text}
              onChange={change}
              tooltip="At least ten characters"
            />
          </Field>
          <Field>
            <FieldInput
              inputLabel={<FieldLabel label="New password" />}
              inputProps={{ type: 'password', value: text, onChange: change }}
            />
          </Field>
          <Field>
            <TextArea
              label="Description"
              value={text}
              onChange={change}
              maxLength={200}
              errorMessage="Too short"
            />
          </Field>
        </Row>
      </Section>
      <Section title="Search">
        <Row>
          <Field>
            <SearchInput value="harbour" />
          </Field>
          <Field>
            <SearchInput isLoading />
          </Field>
          <Field>
            <AppSearchInput placeholder="Search games" />
          </Field>
          <Field>
            <SearchBar placeholder="Search channels" />
          </Field>
          <Field>
            <SearchInputNavigator value="hull" hasMatches currentMatchIndex={3} totalMatch={12} />
          </Field>
          <p>
            {highlightText('Hull released while the hull was awake', 'hull', (position) =>
              position === 1 ? HighlightMatchColor.active : HighlightMatchColor.default,
            )}
          </p>
        </Row>
      </Section>
      <Section title="Password">
        <Row>
          {['', 'abc', 'Harbour-4821-night'].map((value) => (
            <div
              key={value}
              style={{ padding: 10, width: 280, background: 'var(--surface-tip)', color: 'var(--on-tip)' }}
            >
              <PasswordTooltip newPassword={{ value }} />
            </div>
          ))}
        </Row>
      </Section>
    </>
  )
}
