/*
 * Starts the gallery: it picks a page by the address, loads that page's module, renders it, and
 * then marks the body with `data-gallery`. The mark is `ready` after the fonts have settled, or
 * `failed` when loading or rendering broke.
 */
import '../styles/base.css'
import './gallery.css'
import { StrictMode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'

import { findPage, FIRST_PAGE, pages } from './pages.ts'

/** Shows the gallery page from the address, as in `?page=NAME`. Add `&alone` to hide the list of pages. */
async function showGallery() {
  const address = new URLSearchParams(location.search)
  const page = findPage(address.get('page') ?? FIRST_PAGE)
  if (!page) throw new Error(`No such page. Available pages: ${pages.map(({ name }) => name).join(', ')}`)
  const { default: Page } = await page.load()
  // An error thrown while React renders goes to this handler and does not reject the promise of
  // `showGallery`, so both ways have to lead to `showFailure`.
  const root = createRoot(document.getElementById('root')!, { onUncaughtError: showFailure })
  const sheet = (
    <StrictMode>
      <div className="gallery">
        {!address.has('alone') && <PageList current={page.name} />}
        <main className="gallerySheet">
          <Page />
        </main>
      </div>
    </StrictMode>
  )
  // Rendering is finished when this returns, so the wait for fonts below starts with the page's
  // text already in the document.
  flushSync(() => root.render(sheet))
}

function PageList({ current }: { current: string }) {
  return (
    <nav className="galleryPages">
      {pages.map(({ name }) => (
        <a key={name} href={`?page=${name}`} aria-current={name === current ? 'page' : undefined}>
          {name}
        </a>
      ))}
    </nav>
  )
}

function showFailure(error: unknown) {
  const report = document.createElement('pre')
  report.textContent = error instanceof Error ? (error.stack ?? error.message) : String(error)
  document.body.replaceChildren(report)
  document.body.dataset.gallery = 'failed'
  console.error(error)
}

await showGallery().catch(showFailure)
await document.fonts.ready
// `??=` leaves an earlier `failed` in place.
document.body.dataset.gallery ??= 'ready'
