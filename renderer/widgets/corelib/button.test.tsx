import { expect, test, vi } from 'vitest'

import { act, click, find, findAll, hover, looksOf, render } from '../testing.tsx'
import { Button } from './button.tsx'

const icon = <i>icon</i>

test.each([
  { case: 'without options', props: {}, looks: ['regular', 'primary'] },
  { case: 'sized by its caller', props: { isCustomSize: true }, looks: ['primary', 'customSize'] },
  {
    case: 'with only an icon',
    props: { icon, children: undefined },
    looks: ['regular', 'iconOnly', 'primary'],
  },
  {
    case: 'with an icon without a border',
    props: { icon, iconBorder: false },
    looks: ['regular', 'primary', 'iconWithoutBorder', 'textWithIcon'],
  },
  { case: 'as a link', props: { href: '#a', fixed: true }, looks: ['regular', 'primary'] },
  { case: 'that is disabled', props: { disabled: true }, looks: ['regular', 'primary', 'disabled'] },
])('a button $case has the right classes', ({ props, looks }) => {
  render(<Button {...props}>{'children' in props ? undefined : 'Play'}</Button>)
  expect(looksOf(find('button, a')).toSorted()).toEqual(['button', ...looks].toSorted())
})

test('a loading button keeps its icon and focus, hides its label and ignores clicks', () => {
  const onClick = vi.fn()
  const page = (isLoading: boolean) => (
    <Button icon={icon} isLoading={isLoading} onClick={onClick} clickData="Hub:Play">
      Play
    </Button>
  )
  const { rerender } = render(page(false))
  find('button').focus()
  rerender(page(true))
  expect(find('button').textContent).toBe('Loadingicon')
  expect(document.activeElement).toBe(find('button'))
  expect(find('button').getAttribute('aria-disabled')).toBe('true')
  click(find('button'))
  expect(onClick).not.toHaveBeenCalled()
  rerender(page(false))
  click(find('button'))
  expect(onClick).toHaveBeenCalledOnce()
  expect(find('button').dataset.analyticClickData).toBe('Hub:Play')
})

/**
 * Sets the click count as browsers do: quick clicks at one place are counted together, even when another button has
 * appeared there.
 */
function clickAgain(button: Element, detail: number) {
  act(() => {
    for (const name of ['mousedown', 'click'])
      button.dispatchEvent(new MouseEvent(name, { bubbles: true, detail }))
  })
}

test('a double click presses the same button twice, but never another one that has replaced it', () => {
  const pressed: string[] = []
  const page = (name: string, key = 'same') => (
    <Button key={key} onClick={() => pressed.push(name)}>
      {name}
    </Button>
  )
  const { rerender } = render(page('Next'))
  clickAgain(find('button'), 1)
  clickAgain(find('button'), 2)
  expect(pressed.splice(0)).toEqual(['Next', 'Next'])

  rerender(page('Start'))
  clickAgain(find('button'), 1)
  rerender(page('Stop'))
  clickAgain(find('button'), 2)
  rerender(page('Stop', 'another'))
  clickAgain(find('button'), 3)
  expect(pressed.splice(0)).toEqual(['Start'])

  clickAgain(find('button'), 1)
  expect(pressed).toEqual(['Stop'])
})

test('holding a key down presses a button only once', () => {
  render(<Button>Delete</Button>)
  const isTaken = (repeat: boolean) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true })
    act(() => void find('button').dispatchEvent(event))
    return event.defaultPrevented
  }
  expect([isTaken(false), isTaken(true)]).toEqual([false, true])
})

test('a link has an address but no click handler, and a disabled link does nothing', () => {
  const onClick = vi.fn()
  const { rerender } = render(<Button href="#there" target="_self" onClick={onClick} />)
  const link = find('a') as HTMLAnchorElement
  expect([link.getAttribute('href'), link.target]).toEqual(['#there', '_self'])
  click(link)
  expect(onClick).not.toHaveBeenCalled()
  rerender(<Button href="#there" disabled />)
  const event = new MouseEvent('click', { bubbles: true, cancelable: true })
  find('a').dispatchEvent(event)
  expect(event.defaultPrevented).toBe(true)
})

test('a tooltip is rendered only when there is one', () => {
  render(
    <>
      <Button tooltip="Everybody can subscribe">With</Button>
      <Button>Without</Button>
    </>,
  )
  hover(find('button', 'With'))
  expect(findAll('[role=tooltip]').map(({ textContent }) => textContent)).toEqual(['Everybody can subscribe'])
  hover(find('button', 'Without'))
  expect(findAll('[role=tooltip]')).toEqual([])
})
