/*
 * Renders a gallery page with two groups of radio buttons for the theme and a sample of widgets
 * below them. The provider around the page writes the chosen colours to the document's body, so
 * the samples need no theme props and follow a choice without being told. The radio buttons read
 * the current choice from the context and report clicks to its handlers, which closes the loop
 * through the provider's state.
 */
import { use } from 'react'

import { Section } from '../../../gallery/sheet.tsx'
import { Badge as CoreBadge } from '../../corelib/texts/badge.tsx'
import { Button } from '../../corelib/button.tsx'
import { Input } from '../../corelib/fields/form-input.tsx'
import { AlertV2 } from '../messages/alert.tsx'
import { Badge, BadgeStyles } from '../records/badge.tsx'
import { AvailableTheme, CustomTheme } from './color-themes.ts'
import { Progress } from '../waiting/progress.tsx'
import { Radio, RadioGroup } from '../choices/radio.tsx'
import { Stepper } from '../navigation/stepper.tsx'
import { Switch } from '../choices/switch.tsx'
import { ThemeSwitchContext, ThemeSwitchProvider } from './theme-switch.tsx'

/**
 * For samples with a fixed value: the field stays at "Nightly" and the switch stays on, whatever
 * the member does.
 */
const nothing = () => {}

/** No screen lets members choose a theme. This page shows that all widgets get their colours from it. */
export default function ThemePage() {
  return (
    <ThemeSwitchProvider>
      <Section title="Base theme">
        <Choices />
      </Section>
      <Section title="In these colours">
        <div style={{ display: 'flex', gap: 8 }}>
          <Button>Create playtest</Button>
          <Button buttonVariant="secondary">Cancel</Button>
          <Button buttonVariant="destructive">Delete</Button>
          <Button buttonVariant="link">Retry</Button>
        </div>
        <Input label="Channel name" value="Nightly" onChange={nothing} />
        <Stepper items={['Open', 'In progress', 'Completed']} activeItem={1} />
        <div style={{ display: 'flex', gap: 8 }}>
          <Badge className={BadgeStyles.green}>Connected</Badge>
          <Badge className={BadgeStyles.red}>exit code: 3</Badge>
          <Badge className={BadgeStyles.deepBlue}>Open</Badge>
          <CoreBadge label="Resolved" type="info" />
          <Switch label="Auto update" checked onChange={nothing} />
        </div>
        <AlertV2 type="warning" message="Insufficient disk space. Free up space or change the location." />
        <Progress percentage={0.63} />
      </Section>
    </ThemeSwitchProvider>
  )
}

/**
 * A component of its own because `use` reads the nearest provider above the caller. In the page
 * component, which renders the provider, it would get the context's default, whose handlers do
 * nothing.
 */
function Choices() {
  // Choosing a base theme sets `customTheme` to an empty string, so the second group loses its
  // mark in the same render. Choosing an accent leaves the first group as it is.
  const { baseTheme, customTheme, baseThemeSwitchHandler, customThemeSwitchHandler } = use(ThemeSwitchContext)
  return (
    <>
      <RadioGroup name="Choice">
        {Object.values(AvailableTheme).map((name) => (
          <Radio
            key={name}
            label={name}
            checked={name === baseTheme}
            onClick={() => baseThemeSwitchHandler(name)}
          />
        ))}
      </RadioGroup>
      <RadioGroup name="Choice">
        {Object.values(CustomTheme).map((name) => (
          <Radio
            key={name}
            label={name}
            checked={name === customTheme}
            onClick={() => customThemeSwitchHandler(name)}
          />
        ))}
      </RadioGroup>
    </>
  )
}
