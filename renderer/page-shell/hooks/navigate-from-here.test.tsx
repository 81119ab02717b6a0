import { act, lazy, Suspense, useEffect } from 'react'
import { MemoryRouter, Route, Routes, useLocation, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'

import { render } from '../../widgets/testing.tsx'
import { useDropLink, useNavigateFromHere } from './navigate-from-here.ts'

test("a page can't redirect members who have already moved on to a page that is still loading", async () => {
  const { promise: isLoaded, resolve: load } = Promise.withResolvers<void>()
  const Address = () => useLocation().pathname
  const Next = lazy(() => isLoaded.then(() => ({ default: Address })))

  function Page() {
    const navigate = useNavigate()
    const navigateFromHere = useNavigateFromHere()
    useEffect(() => {
      void navigate('/next')
      navigateFromHere({ search: 'sort=name' }, { replace: true })
    }, [navigate, navigateFromHere])
    return 'the first page'
  }

  render(
    <MemoryRouter>
      <Suspense>
        <Routes>
          <Route path="/" element={<Page />} />
          <Route path="/next" element={<Next />} />
        </Routes>
      </Suspense>
    </MemoryRouter>,
  )
  await act(async () => load())
  await vi.waitFor(() => expect(document.body.textContent).toContain('/next'))
})

test.each(['/', '/next'])(
  'removing a followed link from the address keeps a newer link to %s',
  async (path) => {
    const next = `${path}?trackId=second&play=true`
    const drawn: { goTo(path: string): unknown; dropLink(): void }[] = []
    function Card() {
      drawn.push({ goTo: useNavigate(), dropLink: useDropLink() })
      return null
    }
    const Address = () => {
      const { pathname, search } = useLocation()
      return pathname + search
    }
    render(
      <MemoryRouter initialEntries={['/?trackId=first&play=true']}>
        <Address />
        <Routes>
          <Route path="/" element={<Card />} />
          <Route path="/next" element={null} />
        </Routes>
      </MemoryRouter>,
    )
    const [card] = drawn
    await act(async () => card?.goTo(next))
    await act(async () => card?.dropLink())
    expect(document.body.textContent).toContain(next)
  },
)
