/*
 * Checks that the filters become ready even if a redirect drops them from the address straight
 * after mounting.
 */
import { useEffect } from 'react'
import { MemoryRouter, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'

import { render } from '../../widgets/testing.tsx'
import { useDiscoveryFilters } from './use-discovery-filters.ts'

test('the channels also load if the member is redirected to another game at once', async () => {
  function Page() {
    const { isReady } = useDiscoveryFilters()
    const navigate = useNavigate()
    // This effect runs after the one inside the hook, so the new address replaces the one with
    // filters. `void` keeps the effect from returning a value that React would take for a
    // clean-up.
    useEffect(() => void navigate('/harbor'), [navigate])
    return isReady ? 'the channels' : 'nothing'
  }
  render(
    <MemoryRouter initialEntries={['/comet']}>
      <Page />
    </MemoryRouter>,
  )
  await vi.waitFor(() => expect(document.body.textContent).toBe('the channels'))
})
