import { Example, Row, Section } from '../../gallery/sheet.tsx'
import { SettingIcon, ShareIcon } from '../../icons/core/core-icons.ts'
import { ShownAs } from '../shown-as.tsx'
import { Button, ButtonSize, ButtonVariant } from './button.tsx'
import type { ButtonProps } from './button.tsx'

const labels = {
  primary: 'Create playtest',
  secondary: 'Cancel',
  destructive: 'Delete',
  integration: 'Connect tracker',
  text: 'Refresh',
  link: 'Retry',
  icon: 'Settings',
} as const

const grid = {
  display: 'grid',
  gridTemplateColumns: '120px repeat(6, minmax(0, 140px))',
  alignItems: 'center',
  justifyItems: 'start',
  gap: '16px 12px',
} as const

const caption = { color: 'var(--text-muted)', font: 'var(--type-micro)' }

const States = ({ name, ...button }: ButtonProps & { name: string }) => (
  <>
    <span style={{ ...caption, font: 'var(--type-small)' }}>{name}</span>
    <Button {...button} />
    <ShownAs state="hover">
      <Button {...button} />
    </ShownAs>
    <ShownAs state="hover press">
      <Button {...button} />
    </ShownAs>
    <ShownAs state="focus">
      <Button {...button} />
    </ShownAs>
    <Button {...button} disabled />
    <Button {...button} isLoading />
  </>
)

export const ButtonStates = () => (
  <div style={grid}>
    {['', 'rest', 'hover', 'press', 'focus', 'disabled', 'loading'].map((state) => (
      <span key={state} style={caption}>
        {state}
      </span>
    ))}
    {Object.values(ButtonVariant).map((variant) => (
      <States key={variant} name={variant} buttonVariant={variant}>
        {labels[variant]}
      </States>
    ))}
    <div className="hollowArea" style={{ display: 'contents' }}>
      <States name="on a hollow card">Download</States>
    </div>
  </div>
)

export const ButtonForms = () => (
  <Row>
    {Object.values(ButtonSize).map((size) => (
      <Example key={size} name={size}>
        <Button buttonVariant="secondary" buttonSize={size}>
          Subscribe
        </Button>
      </Example>
    ))}
    <Example name="fixed width">
      <Button buttonVariant="secondary" fixed>
        OK
      </Button>
    </Example>
    <Example name="with an icon">
      <Button buttonVariant="secondary" icon={<SettingIcon size={16} />}>
        Settings
      </Button>
    </Example>
    <Example name="icon only">
      <Button buttonVariant="secondary" icon={<ShareIcon size={16} />} title="Share" />
    </Example>
    <Example name="framed icon">
      <Button buttonVariant="icon" icon={<ShareIcon size={16} />} title="Share" />
    </Example>
    <Example name="icon without frame">
      <Button buttonVariant="icon" icon={<ShareIcon size={16} />} iconBorder={false} title="Share" />
    </Example>
    <Example name="link element">
      <Button buttonVariant="link" href="#top">
        Learn more
      </Button>
    </Example>
    <Example name="with a tooltip">
      <Button
        buttonVariant="secondary"
        tooltip="Everybody with the link can subscribe"
        tooltipPosition="bottom"
      >
        Copy link
      </Button>
    </Example>
  </Row>
)

export default function ButtonPage() {
  return (
    <>
      <Section
        title="Buttons"
        note="One white button in an area. On a hollow card it is hollow until reached for."
      >
        <ButtonStates />
      </Section>
      <Section title="Sizes and forms">
        <ButtonForms />
      </Section>
    </>
  )
}
