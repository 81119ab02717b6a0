import { MemoryRouter, useLocation, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'

import { click, find, render } from '../../widgets/testing.tsx'
import { useArrival } from './use-arrival.ts'

/** A page that leads elsewhere just as the member follows a link. */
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

test('whoever follows a link gets there, although the page before has led elsewhere meanwhile', async () => {
  render(
    <MemoryRouter>
      <LeavingPage />
    </MemoryRouter>,
  )
  click(find('button'))
  await vi.waitFor(() => expect(find('button').textContent).toBe('/channel?download=true'))
})
