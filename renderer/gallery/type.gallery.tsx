/*
 * Lists the text styles found in the stylesheet's text, each with a sample line set in that style
 * and its measures beside it.
 */
import tokens from '../styles/tokens.css?raw'
import { Section } from './sheet.tsx'

/**
 * Keys are style names without `type-`. A style that has no entry here borrows the text of `body`,
 * so keep that one.
 */
const samples: Record<string, string> = {
  display: 'Every build of your game, in one place',
  headline: '98.4%',
  title: 'Nightly',
  section: 'Installed builds',
  body: 'Until it is fixed, testers can start without it.',
  small: 'Downloaded size 26.3 / 41.8 GB',
  micro: 'Estimated time left',
  code: '6d1c7e90-4a2f-4d0b-9e53-7ac08eb4f198',
  button: 'Create playtest',
}

/**
 * A line such as `--type-body: 400 14px/20px` gives the name `body`, weight `400` and measures
 * `14/20`. A name with a hyphen, or a size with a fraction, does not match and is left out.
 */
const styles = [...tokens.matchAll(/^\s+--type-(\w+): (\d+) (\d+)px\/(\d+)px/gm)].map((match) => ({
  name: match[1]!,
  weight: match[2],
  measures: `${match[3]}/${match[4]}`,
}))

/** All text styles from `tokens.css`. */
export default function TypePage() {
  return (
    <Section title="Type" note="IBM Plex Sans and IBM Plex Mono. All figures are equally wide.">
      {styles.map(({ name, weight, measures }) => (
        <div key={name} className="galleryType">
          <span>type-{name}</span>
          <p style={{ font: `var(--type-${name})` }}>{samples[name] ?? samples.body}</p>
          <span>
            {measures}, {weight}
          </span>
        </div>
      ))}
    </Section>
  )
}
