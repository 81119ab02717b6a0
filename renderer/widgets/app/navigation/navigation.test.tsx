/*
 * Checks the navigation widgets through what a user meets: text, roles, clicks and keys. Tabs are
 * drawn by renderTabs, which adds the contexts they read and returns small readers for the shown
 * content and selected titles. Widgets with links go through inRouter, which also prints the
 * current path so that place() can tell where a click led. The readers query the page afresh on
 * each call, so they can be used again after a click or a changed prop.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'

import type { User } from '../../../../shared/api/users/records.ts'
import { NIMBREL_ROLES } from '../../../foundation/roles/roles.ts'
import { CurrentUser } from '../../../foundation/state/state.ts'
import { OnboardingInfo } from '../../../foundation/tour/onboarding-info.ts'
import { makeTourAlone } from '../../../foundation/tour/tour-alone.ts'
import {
  Breadcrumb,
  BreadcrumbItem,
  BreadcrumbItemDropdown,
  BreadcrumbItemLink,
} from '../../corelib/navigation/breadcrumb.tsx'
import { PageTitle } from '../../corelib/navigation/page-title.tsx'
import { SubSidebarItem } from '../../corelib/navigation/sub-sidebar.tsx'
import { TabLink, TabPane } from '../../corelib/navigation/tabs.tsx'
import { act, click, find, findAll, hover, looksOf, press, render } from '../../testing.tsx'
import { Accordion } from './accordion.tsx'
import { Collapsible } from './collapsible.tsx'
import { NavigationMenuItem } from './navigation-menu-item.tsx'
import { Stepper } from './stepper.tsx'
import { Tabs } from './tabs.tsx'

// Tabs read their stored id when they mount, so an id left behind could choose the starting tab of
// a later test with the same key.
afterEach(() => localStorage.clear())

/**
 * Prints the router's path into the page, since a memory router leaves the browser's address
 * alone.
 */
const Place = () => <output>{useLocation().pathname}</output>
/**
 * Starts at /versions/4, a path below /versions but not equal to it, which the menu item test
 * depends on.
 */
const inRouter = (node: ReactNode) => (
  <MemoryRouter initialEntries={['/versions/4']}>
    {node}
    <Place />
  </MemoryRouter>
)
const place = () => find('output').textContent

/**
 * "c" is disabled, so that a click without effect can be tested.
 */
const tabs = [
  { id: 'a', title: 'A', content: 'first' },
  { id: 'b', title: 'B', content: 'second' },
  { id: 'c', title: 'C', content: 'third', isDisabled: true },
]

/**
 * The given props are spread after the default tabs, so a test can replace the list. Passing info
 * lets a test move the tour while the tabs are on the page.
 */
function renderTabs(props: Partial<Parameters<typeof Tabs>[0]>, info = makeTourAlone()) {
  const draw = (changed: typeof props) => (
    <OnboardingInfo.Context value={info}>
      <CurrentUser.Context value={{ roles: [NIMBREL_ROLES.ADMIN] } as User}>
        <Tabs tabs={tabs} {...changed} />
      </CurrentUser.Context>
    </OnboardingInfo.Context>
  )
  const { container, rerender } = render(draw(props))
  return {
    container,
    // Replaces the earlier props rather than merging with them. The element tree keeps its shape,
    // so Tabs stays mounted and remembers the chosen tab.
    change: (changed: typeof props) => rerender(draw(changed)),
    shown: () => find('[role=tabpanel]').textContent,
    // A list, because no tab is marked as selected when the active one is hidden or unknown.
    active: () => findAll('[aria-selected=true]').map(({ textContent }) => textContent),
  }
}

test('the selected tab is reported, stored and restored', () => {
  const onTabActive = vi.fn()
  const options = { onTabActive, localStorageKey: 'notification-active-tab' }
  const { shown, active } = renderTabs(options)
  expect([shown(), active()]).toEqual(['first', ['A']])
  // The disabled tab is clicked first: had it reacted, "c" would appear among the reported ids
  // before "b".
  click(find('[role=tab]', 'C'))
  click(find('[role=tab]', 'B'))
  expect(onTabActive.mock.calls).toEqual([['b']])
  expect(localStorage.getItem('notification-active-tab')).toBe('b')
  // A second mount reads "b" from storage as its starting id. Its own container is searched,
  // because the first set of tabs has not been removed and shown() is not tied to a container.
  expect(renderTabs(options).container.textContent).toContain('second')
})

test('a stored tab that no longer exists shows no content, and a hidden first tab shows its own', () => {
  localStorage.setItem('key', 'gone')
  const { shown, active, container } = renderTabs({ localStorageKey: 'key' })
  // The stored id is used without a check against the list: "gone" matches no tab, so the panel is
  // empty and nothing is selected until a click picks a real id.
  expect([shown(), active()]).toEqual(['', []])
  click(container.querySelector('[role=tab]')!)
  expect(shown()).toBe('first')
  // Without this, the three tabs of the first render would be counted along with the one expected
  // below.
  container.remove()

  // The starting id is "a" even though that tab is hidden. The panel looks up content without
  // regard to hiding, so it shows "first", while the only drawn tab, B, is not selected.
  const hidden = renderTabs({ tabs: [{ ...tabs[0]!, isHideTab: true }, tabs[1]!] })
  expect([hidden.shown(), hidden.active()]).toEqual(['first', []])
  expect(findAll('[role=tab]')).toHaveLength(1)
})

// The choice "b" stays in state but is ignored while its tab is hidden, so the starting id "a"
// applies again.
test('when the selected tab becomes hidden, the first one is shown', () => {
  const { shown, active, change } = renderTabs({})
  click(find('[role=tab]', 'B'))
  change({ tabs: tabs.map((tab) => ({ ...tab, isHideTab: tab.id === 'b' })) })
  expect([shown(), active()]).toEqual(['first', ['A']])
})

test('the tour highlights the tabs and disables them', () => {
  const info = makeTourAlone()
  const { container } = renderTabs({}, info)
  const tabSet = container.firstElementChild!
  expect(info.getHighlightedTourElement()).toBeNull()
  // At number 6 the outer element of the tabs registers itself as the highlighted one. Moving on
  // to 7 has to undo both the registration and the class.
  act(() => info.setTourNumber(6))
  expect(info.getHighlightedTourElement()).toBe(tabSet)
  expect(tabSet.className).toContain('highlightElement')
  act(() => info.setTourNumber(7))
  expect(info.getHighlightedTourElement()).toBeNull()
  expect(tabSet.className).not.toContain('highlightElement')
})

test('a tab link of the core kit reports its id, and a hidden pane stays mounted', () => {
  const changeTab = vi.fn()
  render(
    <>
      <TabLink tabId="log" text="Log" changeTab={changeTab} clickData="Crash:Log" />
      <TabLink tabId="video" text="Video" changeTab={changeTab} isDisabled />
      <TabPane isActive={false}>typed text</TabPane>
    </>,
  )
  // Clicks both links; only the enabled one may report, and it passes its id without the click
  // data.
  findAll('[role=tab]').forEach(click)
  expect(changeTab.mock.calls).toEqual([['log']])
  expect(find('[role=tabpanel]').hidden).toBe(true)
})

// Each row holds the active index, the marker texts and the label of the current step. A finished
// step draws an icon without text, hence ''. With 1, the first marker is '' and the others stay 2
// and 3; with 3, no step is current, so the label is undefined.
test.each([
  [0, ['1', '2', '3'], 'A'],
  [1, ['', '2', '3'], 'B'],
  [3, ['', '', ''], undefined],
])('at step %i, the markers are %o', (activeItem, markers, now) => {
  render(<Stepper items={['A', 'B', 'C']} activeItem={activeItem} />)
  expect(findAll('[class*=marker]').map(({ textContent }) => textContent)).toEqual(markers)
  expect(findAll('[aria-current=step]')[0]?.lastChild?.textContent).toBe(now)
})

test('an accordion item can be opened only with an onClick handler', () => {
  const onClick = vi.fn()
  const { container } = render(
    <Accordion.Shell>
      <Accordion.Item open onClick={onClick} header="Run" body="output" />
      <Accordion.Item open={false} header="Waiting" body="" />
    </Accordion.Shell>,
  )
  const [open, closed] = [...container.firstElementChild!.children]
  expect([looksOf(open!), looksOf(closed!)]).toEqual([['item', 'open'], ['item']])
  // Two items are drawn but just one has a handler, so clicking every button must give exactly one
  // call.
  findAll('button').forEach(click)
  expect(onClick).toHaveBeenCalledOnce()
})

/**
 * Keeps one of two blocks active, by name, so that opening one closes the other.
 */
function Choices() {
  const [chosen, setChosen] = useState('new')
  return ['new', 'old'].map((name) => (
    <Collapsible
      key={name}
      active={chosen === name}
      onClick={() => setChosen(name)}
      header={<Collapsible.Header title={name} />}
      content={<Collapsible.Content>{`${name} content`}</Collapsible.Content>}
    />
  ))
}

test('a collapsible block shows its content while it is active, and reacts to clicks and keys', () => {
  const { container } = render(<Choices />)
  // Read as title "new", its content "new content", then title "old". After Enter on the second
  // header, the content follows "old" instead.
  expect(container.textContent).toBe('newnew contentold')
  press(find('[role=button]', 'old'), 'Enter')
  expect(container.textContent).toBe('newoldold content')
})

test('a disabled entry explains why it cannot be selected', () => {
  const onClick = vi.fn()
  const { rerender } = render(<SubSidebarItem title="harbour" status="released" onClick={onClick} />)
  click(find('.subSidebarItem'))
  expect(find('.subSidebarStatus').classList.contains('released')).toBe(true)
  hover(find('.subSidebarStatus'))
  expect(find('[role=tooltip]').textContent).toBe('Unavailable for released build')
  rerender(<SubSidebarItem title="harbour" onClick={onClick} isSelected />)
  // Checks the click made before the rerender, while the status was still "released". Without a
  // status the same entry reports clicks, even when selected.
  expect(onClick).not.toHaveBeenCalled()
  click(find('button'))
  expect(onClick).toHaveBeenCalledOnce()
})

test('a menu item is highlighted while the page is at or below its route', () => {
  render(
    inRouter(
      <>
        <NavigationMenuItem to="/versions" textItem="Manage" />
        <NavigationMenuItem to="/dashboard" textItem="Dashboard" />
      </>,
    ),
  )
  expect(findAll('a').map((link) => looksOf(link).includes('active'))).toEqual([true, false])
  click(find('a', 'Dashboard'))
  expect(place()).toBe('/dashboard')
})

test('a page title shows breadcrumbs only when there are some', () => {
  const { rerender } = render(inRouter(<PageTitle title="Crash" breadcrumbs={[]} />))
  expect([find('h1').textContent, findAll('nav').length]).toEqual(['Crash', 0])
  const breadcrumbs = ['/a', '/b', '/c'].map((to) => ({ to, label: to }))
  rerender(inRouter(<PageTitle title="Crash" breadcrumbs={breadcrumbs} />))
  // Three breadcrumbs have two gaps, so chevrons stand between them and not after the last.
  expect(findAll('nav .chevronIcon')).toHaveLength(2)
})

test('a breadcrumb ends in a separator, and its menu closes on a choice or an outside click', () => {
  render(
    inRouter(
      <Breadcrumb>
        <BreadcrumbItem label="Hitches" />
        <BreadcrumbItemLink label={{ to: '/version', text: '0.14' }} />
        <BreadcrumbItemDropdown
          label={{ to: '/build', text: 'harbour' }}
          dropdownContent={<button type="button">other</button>}
        />
      </Breadcrumb>,
    ),
  )
  expect(find('nav').textContent).toBe('Hitches/0.14/harbour/')
  const toggle = find('[aria-expanded]')
  // The menu's content is in the page only while it is open, so finding its button is enough.
  const isOpen = () => findAll('button', 'other').length > 0
  // The comma expression clicks and then records the state. The toggle opens, a click on the nav
  // outside the menu closes, and three more toggles give open, closed, open, which leaves the menu
  // open for the choice below.
  const states = [toggle, find('nav'), toggle, toggle, toggle].map((target) => (click(target), isOpen()))
  expect(states).toEqual([true, false, true, false, true])
  click(find('button', 'other'))
  expect(isOpen()).toBe(false)
  // The label beside the toggle is a link of its own and still navigates.
  click(find('a', 'harbour'))
  expect(place()).toBe('/build')
})
