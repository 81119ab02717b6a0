import type { ReactNode } from 'react'

/** A heading on the left, with its examples on the right. */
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

/** Examples side by side, aligned by their captions or by their tops. */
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

/** An example with a caption below it. */
export function Example({ name, children }: { name: string; children: ReactNode }) {
  return (
    <figure className="galleryExample">
      {children}
      <figcaption>{name}</figcaption>
    </figure>
  )
}
