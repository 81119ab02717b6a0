import type { ReactNode } from 'react'

/** A heading at the left, its examples at the right. */
export function Section({ title, note, children }: { title: string; note?: string; children: ReactNode }) {
  return (
    <section className="gallerySection">
      <header>
        <h2>{title}</h2>
        {note && <p>{note}</p>}
      </header>
      <div className="galleryBody">{children}</div>
    </section>
  )
}

export function Row({ children }: { children: ReactNode }) {
  return <div className="galleryRow">{children}</div>
}

/** One example over its caption. */
export function Example({ name, children }: { name: string; children: ReactNode }) {
  return (
    <figure className="galleryExample">
      {children}
      <figcaption>{name}</figcaption>
    </figure>
  )
}
