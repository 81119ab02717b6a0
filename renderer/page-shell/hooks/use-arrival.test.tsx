import { MemoryRouter, useLocation, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'

import { click, find, render } from '../../widgets/testing.tsx'
import { useArrival } from './use-arrival.ts'

/** A page that redirects elsewhere at the moment when the member follows a link. */
function LeavingPage() {
  const arriveAt = useArrival()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  function follow() {
    void arriveAt('/channel?download=true', {})
    void navigate('/last-game', { replace: true })
  }
  return (
    <button type="button" onClick={follow}>
      {pathname + search}
    </button>
  )
}

test('a member who follows a link gets there, even if the page before redirects at the same moment', async () => {
  render(
    <MemoryRouter>
      <LeavingPage />
    </MemoryRouter>,
  )
  click(find('button'))
  await vi.waitFor(() => expect(find('button').textContent).toBe('/channel?download=true'))
})
