/*
 * Shows the colours and icons that the rest of the kit is built from. The tables at the top pair
 * token names with their use, and `Colours` turns each name into a `var(--name)` reference, so the
 * values themselves stay in the stylesheet. `Icons` draws merged icon sets at one size, then one
 * icon at many sizes.
 */
import type { CSSProperties } from 'react'

import { actions } from '../../icons/drawings/actions.ts'
import { arrows } from '../../icons/drawings/arrows.ts'
import { people } from '../../icons/drawings/people.ts'
import { status } from '../../icons/drawings/status.ts'
import { things } from '../../icons/drawings/things.ts'
import { Picture } from '../../icons/picture.tsx'
import { Example, Row, Section } from '../sheet.tsx'

/**
 * Keys are custom property names without the dashes, and their order is the order on the page:
 * `surface-frame` becomes `var(--surface-frame)`.
 */
const surfaces = {
  'surface-frame': 'title bar, top bar, rail',
  'surface-side': 'sidebars, fields, code',
  'surface-page': 'the page',
  'surface-solid': 'what is on this machine',
  'surface-float': 'menus, dialogs, toasts',
}

/**
 * Each fill names its own text colour, as the caption is written on top of it.
 */
const fills = [
  { name: 'act', use: 'the next thing to press', text: 'var(--on-act)' },
  { name: 'accent-fill', use: 'here, moving, chosen', text: 'white' },
  { name: 'bad-fill', use: 'destroys something', text: 'white' },
]

const inks = {
  'text-strong': 'Titles, values, names',
  text: 'Running text',
  'text-muted': 'Labels, dates, units',
  'text-off': 'Only what cannot be used',
  'accent-text': 'Links',
  ok: 'Runs, passed, ready',
  warn: 'Needs the member, nothing lost',
  bad: 'Broken, failed, destroys',
}

/**
 * `style` is spread last, so a caller could also replace the background.
 */
const Swatch = ({ name, use, style }: { name: string; use: string; style?: CSSProperties }) => (
  <div className="kitSwatch" style={{ background: `var(--${name})`, ...style }}>
    <b>{name}</b>
    {use}
  </div>
)

/**
 * The chart row asks for exactly ten tokens, `--series-0` to `--series-9`. The count is fixed
 * here, so an added series needs a larger length.
 */
export const Colours = () => (
  <Section title="Colour" note="Planes get lighter from the window’s edge inwards.">
    <div className="kitPlanes">
      {Object.entries(surfaces).map(([name, use]) => (
        <Swatch key={name} name={name} use={use} />
      ))}
    </div>
    <div className="kitThirds">
      {fills.map(({ name, use, text }) => (
        <Swatch key={name} name={name} use={use} style={{ color: text }} />
      ))}
    </div>
    <dl className="kitInks">
      {Object.entries(inks).map(([name, use]) => (
        <div key={name} style={{ color: `var(--${name})` }}>
          <dt>{name}</dt>
          <dd>{use}</dd>
        </div>
      ))}
    </dl>
    <div className="kitSeries">
      {Array.from({ length: 10 }, (_, index) => (
        <i key={index} style={{ background: `var(--series-${index})` }} />
      ))}
    </div>
  </Section>
)

/**
 * When two sets share a key, the later set wins and the icon appears once.
 */
const drawings = { ...actions, ...arrows, ...status, ...things, ...people }

/**
 * The row of sizes depends on the drawing called `repair` in `actions`.
 */
export const Icons = () => (
  <Section
    title="Icons"
    note="24 box, 2 free at each edge, 1.5 px stroke at every size, round ends. Hollow; only what matters is solid."
  >
    <div className="kitIcons">
      {Object.entries(drawings).map(([name, drawing]) => (
        <span key={name} title={name}>
          <Picture drawing={drawing} size={20} />
        </span>
      ))}
    </div>
    <Row>
      {[10, 14, 16, 18, 20, 24, 48].map((size) => (
        <Example key={size} name={String(size)}>
          <Picture drawing={actions.repair} size={size} />
        </Example>
      ))}
    </Row>
  </Section>
)
