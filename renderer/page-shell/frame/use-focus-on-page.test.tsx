import { useState } from 'react'
import { Link, MemoryRouter, Route, Routes } from 'react-router'
import { expect, test, vi } from 'vitest'

import { click, find, render } from '../../widgets/testing.tsx'
import { useLostFocus } from '../lost-focus.ts'
import { PageContent } from './layout.tsx'

/** The heading appears only with the page's data. */
function Versions() {
  useLostFocus()
  const [isRead, setIsRead] = useState(false)
  return (
    <>
      {isRead && <h1>Versions</h1>}
      <button type="button" key={String(isRead)} onClick={() => setIsRead(!isRead)}>
        Read
      </button>
    </>
  )
}

const focused = () => document.activeElement?.textContent

test('the focus moves into the page that a member opens, unless they are typing', async () => {
  render(
    <MemoryRouter>
      <Link to="/">Discover</Link>
      <Link to="/versions">Versions</Link>
      <div role="textbox" tabIndex={0} aria-label="Ask the assistant" />
      <PageContent>
        <Routes>
          <Route index element={<h1>All channels</h1>} />
          <Route path="/versions" Component={Versions} />
        </Routes>
      </PageContent>
    </MemoryRouter>,
  )
  expect(focused()).toBe('All channels')

  find('a', 'Versions').focus()
  click(find('a', 'Versions'))
  expect(focused()).toBe('Read')
  click(find('button', 'Read'))
  await vi.waitFor(() => expect(focused()).toBe('Versions'))

  // This click removes the focused button.
  find('button', 'Read').focus()
  click(find('button', 'Read'))
  click(find('button', 'Read'))
  await vi.waitFor(() => expect(focused()).toBe('Versions'))

  find('[role=textbox]').focus()
  click(find('a', 'Discover'))
  expect(document.activeElement).toBe(find('[role=textbox]'))
})
