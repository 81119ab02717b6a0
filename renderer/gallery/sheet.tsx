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

/** Examples side by side: their captions on one line, or their tops. */
export function Row({
  align = 'end',
  children,
}: {
  align?: 'start' | 'center' | 'end'
  children: ReactNode
}) {
  return (
    <div className="galleryRow" style={{ alignItems: align }}>
      {children}
    </div>
  )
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
