/*
 * Checks the fields of both kits as a user or a screen reader meets them: label and counter, step,
 * clear and reveal buttons, tooltips, limits and error messages. Most tests are tables that run
 * one set of expectations over several components, so a difference between the kits shows up as a
 * failing row. Elements are found by role, title or part of a class name, which means that those
 * are part of what the tests fix.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'

import { Input as AppInput, InputLabel } from '../../app/fields/input.tsx'
import { TextArea as AppTextArea } from '../../app/fields/text-area.tsx'
import { act, click, find, findAll, hover, render, type } from '../../testing.tsx'
import { Input as FieldInput, InputLabel as CoreInputLabel } from './field.tsx'
import { Input } from './form-input.tsx'
import { TextArea } from './text-area.tsx'

/**
 * Lets a test pass a fixed value without React's warning about a missing onChange.
 */
const nothing = () => {}
/**
 * A function rather than a constant, so each call finds the element that is rendered at that
 * moment. The cast also covers text areas, as the tests use only members that both elements have.
 */
const field = () => find('input, textarea') as HTMLInputElement

// The expected text fixes the order too: the "*" follows the name in a label component, but
// precedes it in the core form field. "Twelve signs" has 12 characters, hence "12/200".
test.each([
  {
    case: 'app label',
    node: <InputLabel label="Name" required count={12} maxLength={200} />,
    text: 'Name*12 / 200',
  },
  { case: 'core label', node: <CoreInputLabel label="Name" required />, text: 'Name*' },
  {
    case: 'core form field',
    node: <Input label="Name" required maxLength={65} value={'a'.repeat(65)} onChange={nothing} />,
    text: '*Name65 / 65',
  },
  { case: 'core form field without a label', node: <Input required />, text: '*' },
  {
    case: 'core text area',
    node: <TextArea label="Notes" maxLength={200} defaultValue="" />,
    text: 'Notes0 / 200',
  },
  {
    case: 'app text area',
    node: <AppTextArea textAreaLabel="Notes" maxLength={200} value="Twelve signs" onChange={nothing} />,
    text: 'Notes12/200',
  },
])('the "*" and the counter: $case', ({ node, text }) => {
  const { container } = render(node)
  // Matches a part of the class, because a CSS module may add to the name. The elements come in
  // document order, so joining them gives the text as it is read.
  const texts = [...container.querySelectorAll('label, [class*=count]')].map(({ textContent }) => textContent)
  expect(texts.join('')).toBe(text)
})

test.each([
  ['app', <AppInput key="app" inputLabel={<InputLabel label="Name" />} />],
  ['core', <FieldInput key="core" inputLabel={<CoreInputLabel label="Name" />} />],
  ['core form', <Input key="form" label="Name" />],
  ['app text area', <AppTextArea key="area" textAreaLabel="Name" />],
])('a label is connected with its field: %s', (_, node) => {
  render(node)
  // The browser's own list of labels is used, so this passes only if the label really belongs to
  // the field.
  expect(field().labels?.[0]?.textContent).toBe('Name')
})

// A null means that the button must not report anything. Text that is no number counts as 0, and a
// max below the min is ignored: with min 5 and max 0, the value 5 still goes up to 6.
test.each([
  { value: '10', max: 10, more: null, less: '9' },
  { value: '0', more: '1', less: null },
  { value: '5', min: 5, max: 0, more: '6', less: null },
  { value: 'abc', more: '1', less: null },
  { value: '', more: '1', less: null },
])('the step buttons change a field with the value "$value"', ({ value, more, less, ...bounds }) => {
  const onChange = vi.fn()
  const { container } = render(<Input type="number" {...bounds} value={value} onChange={onChange} />)
  // The value is never fed back, so both buttons start from the same number: 10 gives 9 for
  // "Less", although "More" was clicked before.
  for (const [name, expected] of [
    ['More', more],
    ['Less', less],
  ] as const) {
    // Both buttons share one mock; without this, the calls of "More" would be counted for "Less"
    // as well.
    onChange.mockClear()
    click(container.querySelector(`[title=${name}]`)!)
    expect(onChange.mock.calls).toEqual(expected === null ? [] : [[{ target: { value: expected } }]])
  }
})

test('the clear icon is visible as soon as there is text', () => {
  const clearText = vi.fn()
  const { rerender } = render(<Input value="" onChange={nothing} clearText={clearText} />)
  // The button is present even for an empty field, and only its class tells the two states apart.
  expect(find('[title=Clear]').className).toContain('inputClearHidden')
  rerender(<Input value="a" onChange={nothing} clearText={clearText} />)
  expect(find('[title=Clear]').className).not.toContain('inputClearHidden')
  click(find('[title=Clear]'))
  expect(clearText).toHaveBeenCalledOnce()
})

test('a password can be revealed, unless it must stay hidden', () => {
  const { rerender } = render(<Input type="password" />)
  click(find('[title=show]'))
  expect(field().type).toBe('text')
  click(find('[title=hide]'))
  expect(field().type).toBe('password')
  // The same component is rendered again and keeps its state, so this shows that the prop
  // overrules a click on the icon.
  rerender(<Input type="password" isForceHiddenPassword />)
  click(find('[title=show]'))
  expect(field().type).toBe('password')
  rerender(<FieldInput inputProps={{ type: 'password' }} />)
  click(find('[title=show]'))
  expect(field().type).toBe('text')
})

// The plain field needs isShowTooltipOnFocus for this; the other two open on focus without being
// asked.
test.each([
  ['form field', <Input key="form" tooltip="Ten signs" />],
  ['field', <FieldInput key="field" inputProps={{ tooltip: 'Ten signs' }} isShowTooltipOnFocus />],
  ['text area', <TextArea key="area" tooltip="Ten signs" />],
])('the tooltip of a %s opens on focus, not on hover', (_, node) => {
  render(node)
  hover(field())
  expect(findAll('[role=tooltip]')).toHaveLength(0)
  // Focus changes state outside a React event helper, so act is needed to have the tooltip
  // rendered before the next line.
  act(() => field().focus())
  expect(find('[role=tooltip]').textContent).toBe('Ten signs')
  act(() => field().blur())
  expect(findAll('[role=tooltip]')).toHaveLength(0)
})

test.each([
  [
    'form field',
    <Input key="form" value="" onChange={nothing} maxLength={65} disabled clearText={nothing} />,
  ],
  ['field', <FieldInput key="field" inputProps={{ maxLength: 65 }} disabled />],
  ['text area', <TextArea key="area" maxLength={65} disabled />],
  ['text area of the app kit', <AppTextArea key="app" maxLength={65} disabled />],
])('a %s limits the length of its text, and can be disabled', (_, node) => {
  render(node)
  expect([field().maxLength, field().disabled]).toEqual([65, true])
  // The form field is given clearText, yet it must not offer the icon while disabled.
  expect(findAll('button')).toEqual([])
})

test.each([
  ['form field', <Input key="form" label="Summary" errorMessage="Summary is required" />],
  ['field', <FieldInput key="field" helperText="Summary is required" />],
  ['text area', <TextArea key="area" label="Summary" errorMessage="Summary is required" />],
])('screen readers read the error of a %s when it appears and with the field', (_, node) => {
  render(node)
  expect(find('[role=alert]').textContent).toBe('Summary is required')
  expect(field().getAttribute('aria-invalid')).toBe('true')
  // Comparing the ids proves that the description leads to this very message.
  expect(field().getAttribute('aria-describedby')).toBe(find('[role=alert]').id)
})

test('an owner can change the text during typing', () => {
  // Answers each change with a different text than was typed, which works only if the field shows
  // the value of its owner.
  const Owner = () => {
    const [text, setText] = useState('')
    return <Input value={text} onChange={({ target }) => setText(target.value.toUpperCase())} />
  }
  render(<Owner />)
  type(field(), 'ferrow')
  expect(field().value).toBe('FERROW')
})
