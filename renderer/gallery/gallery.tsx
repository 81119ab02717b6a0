import './gallery.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'

import { findPage, pages } from './pages.ts'

/** Shows one page of the gallery: `?page=NAME`, and without the list of pages `&alone`. */
async function showGallery() {
  const address = new URLSearchParams(location.search)
  const page = findPage(address.get('page') ?? 'icons')
  const { default: Page } = page ? await page.load() : { default: UnknownPage }
  const root = createRoot(document.getElementById('root')!, { onUncaughtError: showFailure })
  root.render(
    <StrictMode>
      <div className="gallery">
        {!address.has('alone') && <PageList current={page?.name} />}
        <main className="gallerySheet">
          <Page />
        </main>
      </div>
    </StrictMode>,
  )
}

function PageList({ current }: { current?: string }) {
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

function UnknownPage() {
  return <p>There is no such page. These are: {pages.map(({ name }) => name).join(', ')}.</p>
}

function showFailure(error: unknown) {
  const report = document.createElement('pre')
  report.textContent = error instanceof Error ? (error.stack ?? error.message) : String(error)
  document.body.replaceChildren(report)
  console.error(error)
}

await showGallery().catch(showFailure)
await document.fonts.ready
document.body.dataset.gallery = 'ready'
