/*
 * Checks how the app and core choice controls answer clicks and keys, by rendering each one with a
 * mock handler and comparing the recorded calls. The controls are controlled and the tests do not
 * feed reported values back, so repeated clicks keep reporting the same next value. The cases also
 * pin down where the kits differ, such as which part of a row takes clicks.
 */
import { expect, test, vi } from 'vitest'

import { Checkbox as CoreCheckbox, CheckboxNotFullClickable } from '../../corelib/choices/checkbox.tsx'
import { RadioButton } from '../../corelib/choices/radio-button.tsx'
import { click, find, press, render } from '../../testing.tsx'
import { Checkbox, CheckboxIndeterminate, CheckboxLoadingValue } from './checkbox.tsx'
import { Radio, RadioGroup } from './radio.tsx'
import { Switch } from './switch.tsx'

// The optional disabled stays in the rest props and so reaches the checkbox. The loading case has
// no disabled and still expects zero clicks.
test.each([
  { value: true, says: 'true', clicks: 1 },
  { value: false, says: 'false', clicks: 1 },
  { value: CheckboxIndeterminate, says: 'mixed', clicks: 1 },
  { value: CheckboxLoadingValue, says: 'false', clicks: 0 },
  { value: true, disabled: true, says: 'true', clicks: 0 },
] as const)(
  'the app checkbox $value has aria-checked=$says and accepts $clicks clicks',
  ({ value, says, clicks, ...props }) => {
    const onClick = vi.fn()
    render(<Checkbox {...props} value={value} onClick={onClick} />)
    click(find('[role=checkbox]'))
    expect(find('[role=checkbox]').getAttribute('aria-checked')).toBe(says)
    // Compares the argument lists and not just their number: one click must give [[]], which
    // proves that the click event is not leaked to the owner.
    expect(onClick.mock.calls).toEqual(Array.from({ length: clicks }, () => []))
  },
)

// The next value is the opposite of checked, whatever indeterminate says: checked and
// indeterminate together report false.
test.each([
  { case: 'unchecked', props: {}, reports: [true] },
  { case: 'indeterminate', props: { indeterminate: true }, reports: [true] },
  { case: 'checked and indeterminate', props: { checked: true, indeterminate: true }, reports: [false] },
  { case: 'disabled', props: { disabled: true }, reports: [] },
])('a click anywhere on the row of a core checkbox reports its next value: $case', ({ props, reports }) => {
  const onChange = vi.fn()
  const { container } = render(<CoreCheckbox label="Encrypted" onChange={onChange} {...props} />)
  const row = container.firstElementChild!
  // Clicks the row, the box and the last child in turn. Clearing the mock before each click shows
  // that every part reports exactly once, even though clicks on the inner parts bubble through the
  // row.
  for (const part of [row, find('[role=checkbox]'), row.lastElementChild!]) {
    onChange.mockClear()
    click(part)
    expect(onChange.mock.calls).toEqual(reports.map((value) => [value]))
  }
})

test('the core checkbox without a clickable row ignores clicks beside its label', () => {
  const onChange = vi.fn()
  const { container } = render(<CheckboxNotFullClickable label="Encrypted" onChange={onChange} />)
  click(container.firstElementChild!)
  expect(onChange).not.toHaveBeenCalled()
  click(find('[role=checkbox]', 'Encrypted'))
  click(container.firstElementChild!.lastElementChild!)
  // Both are true because the checkbox never receives the reported value and stays unchecked.
  expect(onChange.mock.calls).toEqual([[true], [true]])
})

// The mock is not cleared between the steps, so its count runs on: one click on the app circle,
// none while disabled, then two on the core radio give 3.
test('an app radio reacts only to clicks on its circle, a core one also to clicks on its label', () => {
  const onClick = vi.fn()
  const { container, rerender } = render(<Radio label="New version" onClick={onClick} />)
  click(container.querySelector('label')!)
  expect(onClick).not.toHaveBeenCalled()
  click(find('[role=radio]', 'New version'))
  expect(onClick).toHaveBeenCalledOnce()
  rerender(<Radio label="New version" disabled onClick={onClick} />)
  click(find('[role=radio]'))
  expect(onClick).toHaveBeenCalledOnce()

  rerender(<RadioButton label="PlayStation" onChange={onClick} />)
  click(find('[role=radio]', 'PlayStation'))
  click(find('span', 'PlayStation'))
  expect(onClick).toHaveBeenCalledTimes(3)
})

test('a switch reports changes through its checkbox and has click data', () => {
  const onChange = vi.fn()
  const { container } = render(<Switch label="Auto update" clickData="Settings:Auto" onChange={onChange} />)
  // This label wraps the input and the slider, not the text. The browser forwards the click to the
  // input, which must report one change and not two.
  click(container.querySelector('label')!)
  expect(onChange).toHaveBeenCalledOnce()
  expect(container.querySelector('[data-analytic-click-data="Settings:Auto"]')).not.toBeNull()
})

// With Nowhere disabled, the ring is Here (0) and There (1). Down goes from 0 to 1, right wraps
// from 1 to 0, and up gives -1, which counts from the end and lands on There.
test('the arrow keys move between the enabled choices and select none of them', () => {
  const onClick = vi.fn()
  render(
    <RadioGroup name="Where to">
      <Radio label="Here" onClick={onClick} />
      <Radio disabled label="Nowhere" onClick={onClick} />
      <Radio label="There" onClick={onClick} />
      <input />
    </RadioGroup>,
  )
  find('[role=radio]', 'Here').focus()
  for (const [key, next] of [
    ['ArrowDown', 'There'],
    ['ArrowRight', 'Here'],
    ['ArrowUp', 'There'],
  ] as const) {
    press(document.activeElement!, key)
    expect(document.activeElement).toBe(find('[role=radio]', next))
  }
  expect(onClick).not.toHaveBeenCalled()
  // A text field inside the group must keep the arrow keys for its own caret, so focus has to stay
  // put.
  find('input').focus()
  press(find('input'), 'ArrowLeft')
  expect(document.activeElement).toBe(find('input'))
})
