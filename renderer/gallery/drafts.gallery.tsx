/*
 * Draws six icon sets for comparison, one twelve-column grid per set. Two nested loops over the
 * objects' entries do the work, and each drawing appears in four sizes above its key.
 */
import { actions } from '../icons/drawings/actions.ts'
import { arrows } from '../icons/drawings/arrows.ts'
import { people } from '../icons/drawings/people.ts'
import { platforms } from '../icons/drawings/platforms.ts'
import { status } from '../icons/drawings/status.ts'
import { things } from '../icons/drawings/things.ts'
import { Picture } from '../icons/picture.tsx'

export default function Drafts() {
  // The order of this object literal is the order of the grids, and its shorthand names become the
  // React keys.
  return Object.entries({ arrows, actions, status, people, things, platforms }).map(([name, set]) => (
    <div key={name} style={{ display: 'grid', gridTemplateColumns: 'repeat(12, 1fr)', gap: 12, marginBottom: 24, color:'rgb(255 255 255 / .85)' }}>
      {Object.entries(set).map(([key, drawing]) => (
        <div key={key} style={{font: '10px sans-serif'}}>
          <div style={{display: 'flex', gap: 6, alignItems: 'end'}}>{[12, 16, 20, 24].map((size) => <Picture key={size} drawing={drawing} size={size} />)}</div>
          {key}
        </div>
      ))}
    </div>
  ))
}
