/*
 * Times how long React takes to render 2000 texts of each kit. A click on "Draw" raises a counter
 * in `Measured`, the `Profiler` around the texts reports the duration, and `show` writes it into
 * the `output` of the same example.
 */
import { Profiler, useState } from 'react'

import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { Text as AppText } from '../../app/texts/text.tsx'
import { Button } from '../button.tsx'
import { Text, TruncatedTextTooltip } from './text.tsx'

const CELLS = 2000
const names = Array.from({ length: CELLS }, (_, index) => `harbour-${index}, release candidate for the fair`)

const kits = [
  ['core kit', Text],
  ['app kit', AppText],
] as const

/** A large table must render its texts without measuring any of them. */
export default function TextSpeedPage() {
  return (
    <Section title="Speed" note={`${CELLS} texts at once, as in a large table`}>
      <TruncatedTextTooltip />
      <Row>
        {kits.map(([name, Kind]) => (
          <Measured key={name} name={name} Kind={Kind} />
        ))}
      </Row>
    </Section>
  )
}

/**
 * Nothing is drawn while `run` is 0. The counter is part of each key, so every click unmounts the
 * old texts and mounts new ones, and the time is that of a first render instead of an update.
 */
function Measured({ name, Kind }: { name: string; Kind: typeof AppText }) {
  const [run, setRun] = useState(0)
  return (
    <Example name={name}>
      <Button buttonVariant="secondary" onClick={() => setRun(run + 1)}>
        Draw
      </Button>
      <output>-</output>
      <div style={{ width: 320, height: 200, overflow: 'auto' }}>
        <Profiler id={name} onRender={(_, __, durationMs) => show(name, durationMs)}>
          {run > 0 && names.map((text) => <Kind key={`${run}${text}`}>{text}</Kind>)}
        </Profiler>
      </div>
    </Example>
  )
}

/**
 * Writes to the DOM directly, because a state change in `Measured` would render the texts again
 * and trigger another report. React keeps the written value, since the "-" in its own output never
 * changes.
 */
function show(name: string, durationMs: number) {
  // The example is found by its caption, so the names in `kits` must differ.
  const example = [...document.querySelectorAll('figure')].find(
    ({ lastChild }) => lastChild?.textContent === name,
  )
  const output = example?.querySelector('output')
  if (output) output.textContent = `${durationMs.toFixed(1)} ms`
}
