/*
 * Builds a page of colour swatches from the stylesheet's own text. The `?raw` import gives the CSS
 * as a string, a pattern pulls out the custom property names once at load, and every group then
 * picks its names by prefix.
 */
import tokens from '../styles/tokens.css?raw'
import { Example, Section } from './sheet.tsx'

/**
 * A name that fits no pattern here is not shown, so a new prefix needs a group. The patterns are
 * anchored at the start: `on-act` lands under "Text and icons", not under "Act".
 */
const groups = [
  {
    title: 'Surfaces',
    note: 'Planes get lighter from the window’s edge inwards.',
    names: /^(surface|scrim)/,
  },
  { title: 'Text and icons', names: /^(ink|text|icon|on-)/ },
  { title: 'Lines', names: /^line/ },
  { title: 'Act', note: 'White is the next thing to press.', names: /^act/ },
  { title: 'Accent', note: 'Blue means chosen, current, moving, or a link.', names: /^accent/ },
  { title: 'States', note: 'Always with a word or an icon.', names: /^(ok|warn|risk|bad)/ },
  { title: 'Banners', names: /^banner/ },
  { title: 'Chart series', names: /^series/ },
]

/**
 * Only a declaration with whitespace before it counts, not a use inside `var(...)`. The set drops
 * repeats, which would otherwise give two swatches the same key.
 */
const tokenNames = [...new Set([...tokens.matchAll(/^\s+--([\w-]+):/gm)].map((match) => match[1]!))]

function Swatch({ name }: { name: string }) {
  return (
    <Example name={name}>
      <div className="gallerySwatch" style={{ background: `var(--${name})` }} />
    </Example>
  )
}

/** All colours from `tokens.css`, grouped by role. */
export default function ColoursPage() {
  return groups.map(({ title, note, names }) => (
    <Section key={title} title={title} note={note}>
      <div className="gallerySwatches">
        {tokenNames
          .filter((name) => names.test(name))
          .map((name) => (
            <Swatch key={name} name={name} />
          ))}
      </div>
    </Section>
  ))
}
