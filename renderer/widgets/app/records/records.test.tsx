/*
 * Tests the record widgets, the access group parts and the links by rendering them and reading the
 * resulting text, attributes and calls. Several tests render once and then again with other props,
 * so that a single prop explains the difference. Links need a router around them, and those to the
 * backend also need the base address that `WithBackend` puts into the shared state.
 */
import { useEffect, useState } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'

import { useCorelibState } from '../../../foundation/hooks/hooks.ts'
import { DesktopChecker } from '../../../foundation/platforms/platforms.ts'
import { AffectedUserLink } from '../../corelib/reports/affected-user-link.tsx'
import { ExternalLink } from '../../corelib/texts/external-link.tsx'
import { click, find, findAll, press, render, type } from '../../testing.tsx'
import { Card } from './card.tsx'
import * as groups from '../channel-group/channel-group.ts'
import { InitialAvatar } from './initial-avatar.tsx'
import { ListItem } from './list-item.tsx'

// Undoes the spy on `DesktopChecker`, so that later tests meet the real check again.
afterEach(() => void vi.restoreAllMocks())

// By default the name is cut to its first letter and raised, so "tamsin" gives "T". An empty name
// gives an empty text, and an image replaces the letters.
test.each([
  [{ name: 'tamsin' }, 'T'],
  [{ name: 'TQ', concatName: false }, 'TQ'],
  [{ name: '' }, ''],
  [{ name: 'tamsin', avatar: <i>picture</i> }, 'picture'],
])('an avatar with %o shows "%s"', (props, text) => {
  expect(render(<InitialAvatar {...props} />).container.textContent).toBe(text)
})

test('a row shows a subtitle of 0 but no empty one, and reacts to clicks and keys', () => {
  const onClick = vi.fn()
  const { container, rerender } = render(<ListItem title="Arguments" subtitle={0} onClick={onClick} />)
  expect(container.textContent).toBe('Arguments0')
  const row = find('[role=button]')
  click(row)
  press(row, ' ')
  // One call comes from the click and one from the space key.
  expect(onClick).toHaveBeenCalledTimes(2)
  rerender(<ListItem title="Tamsin" subtitle="" avatarName="TQ" />)
  // The avatar shows both letters because a row does not abridge them; the empty subtitle adds no
  // text.
  expect(container.textContent).toBe('TQTamsin')
})

test('a card has dividers only between the parts that it has', () => {
  // Counts by role, which `LineDivider` sets, so the test does not depend on class names.
  const dividers = (card: ReactNode) => render(card).container.querySelectorAll('[role=separator]').length
  expect([
    dividers(<Card body="b" />),
    dividers(<Card headerTitle="h" body="b" />),
    dividers(<Card header="h" body="b" footer="f" />),
  ]).toEqual([0, 1, 2])
})

function WithBackend({ children }: { children: ReactNode }) {
  const { updateCorelibState } = useCorelibState()
  // The state is set after the first render, since a component must not update shared state while
  // rendering. The link gets its full address in the render that follows.
  useEffect(() => updateCorelibState({ baseUrl: 'https://studio.example' }), [updateCorelibState])
  return <MemoryRouter>{children}</MemoryRouter>
}

// Ids such as "device-7" and "platform-7" lead to the troubled users, a bare one such as "3f2a" to
// the crashes of that user.
test.each([
  ['device-7', '/games/g1/user-insights/troubled-users/device-7'],
  ['platform-7', '/games/g1/user-insights/troubled-users/platform-7'],
  ['3f2a', '/games/g1/user-crash/3f2a'],
])('the affected user "%s" links to %s', (userId, path) => {
  vi.spyOn(DesktopChecker, 'isDesktopApp').mockReturnValue(true)
  render(
    <WithBackend>
      <AffectedUserLink computerName="PC" userName="pell" userId={userId} gameId="g1" />
    </WithBackend>,
  )
  const link = find('a', 'PC (pell)') as HTMLAnchorElement
  expect([link.getAttribute('href'), link.target, link.rel]).toEqual([
    `https://studio.example/admin${path}`,
    '_blank',
    'noreferrer',
  ])
})

test('an affected user without an id has no link, and an internal link opens no new window', () => {
  const { container } = render(
    <MemoryRouter>
      <AffectedUserLink computerName="PC" gameId="g1" />
      <ExternalLink to="/versions">Versions</ExternalLink>
    </MemoryRouter>,
  )
  expect(container.textContent).toBe('PCVersions')
  // The list holds a single link, which also proves that the user without an id is plain text.
  expect(findAll('a').map((link) => [link.getAttribute('href'), link.hasAttribute('target')])).toEqual([
    ['/versions', false],
  ])
})

test('only administrators can delete a group', () => {
  const deleteAction = vi.fn()
  // The action is passed in both renders, so `isAdmin` alone decides whether the button exists.
  const { rerender } = render(<groups.ChannelGroupItem title="QA" deleteAction={deleteAction} />)
  expect(findAll('button')).toEqual([])
  rerender(<groups.ChannelGroupItem title="QA" deleteAction={deleteAction} isAdmin />)
  click(find('button'))
  expect(deleteAction).toHaveBeenCalledOnce()
})

test("the question before a group's deletion contains its name", () => {
  const onDelete = vi.fn()
  render(
    <groups.ChannelGroupDeleteConfirmation
      channelGroupName="<b>QA</b>"
      onDelete={onDelete}
      onClose={() => {}}
    />,
  )
  const dialog = find('[role=dialog]', 'Delete access group confirmation')
  // The name contains tags on purpose. Had they been parsed as markup, they would be missing from
  // the text content.
  expect(dialog.textContent).toContain(
    'Deleting <b>QA</b> is permanent and cannot be undone. This action cannot be undone. ',
  )
  click(find('button', 'Delete'))
  expect(onDelete).toHaveBeenCalledOnce()
})

test('the name of a group is limited to 65 characters', () => {
  // The field is controlled, so a component with state has to hold the name for the counter to
  // move from 65 to 2.
  const Name = () => {
    const [name, setName] = useState('x'.repeat(65))
    return (
      <groups.InputGroupName
        value={name}
        onChange={({ target }) => setName(target.value)}
        errorMessage="Taken"
      />
    )
  }
  const { container } = render(<Name />)
  expect(container.textContent).toBe('Name*65 / 65Taken')
  // The attribute is checked by itself because browsers apply it to typing by the user, not to
  // values set by a script.
  expect((find('input') as HTMLInputElement).maxLength).toBe(65)
  type(find('input'), 'QA')
  expect(container.textContent).toBe('Name*2 / 65Taken')
})

test('Enter submits a search, unless the bar is disabled', () => {
  const onSubmit = vi.fn()
  const bar = (disabled: boolean) => (
    <groups.SearchBar value="a" onChange={() => {}} onSubmit={onSubmit} disabled={disabled} />
  )
  const submit = () => {
    // The event must bubble to reach React's listener at the root, and must be cancelable, or
    // `defaultPrevented` would stay false.
    const event = new SubmitEvent('submit', { bubbles: true, cancelable: true })
    find('form').dispatchEvent(event)
    return event.defaultPrevented
  }
  const { rerender } = render(bar(false))
  expect(submit()).toBe(true)
  rerender(bar(true))
  // A disabled bar still prevents the default, which would load a new page, but does not call
  // `onSubmit`: the count stays at one.
  expect(submit()).toBe(true)
  expect(onSubmit).toHaveBeenCalledOnce()
})

test('the small parts render their props', () => {
  const onClick = vi.fn()
  const text = (node: ReactNode) => render(node).container.textContent
  // A total of 0 is shown as a dash, and "Selected" is the label when none is given.
  expect([
    text(<groups.TotalSelected total={0} />),
    text(<groups.TotalSelected label="Groups" total={3} />),
  ]).toEqual(['Selected -', 'Groups 3'])
  expect(text(<groups.User initialName="Tamsin Quirrel" />)).toBe('TQTamsin Quirrel')
  render(
    <groups.SubmitButton disabled onClick={onClick}>
      Save
    </groups.SubmitButton>,
  )
  click(find('button', 'Save'))
  expect(onClick).not.toHaveBeenCalled()
})
