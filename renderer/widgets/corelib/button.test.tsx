import { expect, test, vi } from 'vitest'

import { click, find, findAll, hover, looksOf, render } from '../testing.tsx'
import { Button } from './button.tsx'

const icon = <i>icon</i>

test.each([
  { case: 'alone', props: {}, looks: ['regular', 'primary'] },
  { case: 'sized by its caller', props: { isCustomSize: true }, looks: ['primary', 'customSize'] },
  {
    case: 'with an icon alone',
    props: { icon, children: undefined },
    looks: ['regular', 'iconOnly', 'primary'],
  },
  {
    case: 'with a bare icon',
    props: { icon, iconBorder: false },
    looks: ['regular', 'primary', 'iconWithoutBorder', 'textWithIcon'],
  },
  { case: 'as a link', props: { href: '#a', fixed: true }, looks: ['regular', 'primary'] },
  { case: 'disabled', props: { disabled: true }, looks: ['regular', 'primary', 'disabled'] },
])('a button $case', ({ props, looks }) => {
  render(<Button {...props}>{'children' in props ? undefined : 'Play'}</Button>)
  expect(looksOf(find('button, a')).toSorted()).toEqual(['button', ...looks].toSorted())
})

test('a loading button keeps its icon, hides its label and takes no click', () => {
  const onClick = vi.fn()
  const page = (isLoading: boolean) => (
    <Button icon={icon} isLoading={isLoading} onClick={onClick} clickData="Hub:Play">
      Play
    </Button>
  )
  const { rerender } = render(page(true))
  expect(find('button').textContent).toBe('Loadingicon')
  click(find('button'))
  expect(onClick).not.toHaveBeenCalled()
  rerender(page(false))
  click(find('button'))
  expect(onClick).toHaveBeenCalledOnce()
  expect(find('button').dataset.analyticClickData).toBe('Hub:Play')
})

test('a link has its address and no click handler; a disabled one leads nowhere', () => {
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

test('a tooltip is drawn only when there is one', () => {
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
