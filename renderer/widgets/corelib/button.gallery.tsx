import { Example, Row, Section } from '../../gallery/sheet.tsx'
import { ShareIcon, SettingIcon } from '../../icons/core/core-icons.ts'
import { Button, ButtonSize, ButtonVariant } from './button.tsx'

const labels = {
  primary: 'Create playtest',
  secondary: 'Cancel',
  destructive: 'Delete',
  integration: 'Connect tracker',
  text: 'Refresh',
  link: 'Retry',
  icon: 'Settings',
} as const

const variants = Object.values(ButtonVariant)

export default function ButtonPage() {
  return (
    <>
      <Section
        title="Button"
        note="One white button in an area. On a hollow card it is hollow until reached for."
      >
        {variants.map((variant) => (
          <Row key={variant}>
            <Example name={variant}>
              <Button buttonVariant={variant}>{labels[variant]}</Button>
            </Example>
            <Example name="disabled">
              <Button buttonVariant={variant} disabled>
                {labels[variant]}
              </Button>
            </Example>
            <Example name="loading">
              <Button buttonVariant={variant} isLoading>
                {labels[variant]}
              </Button>
            </Example>
            <Example name="with an icon">
              <Button buttonVariant={variant} icon={<SettingIcon size={16} />}>
                {labels[variant]}
              </Button>
            </Example>
            <Example name="icon only">
              <Button buttonVariant={variant} icon={<ShareIcon size={16} />} title="Share" />
            </Example>
          </Row>
        ))}
        <div className="hollowArea">
          <Example name="on a hollow card">
            <Button>Download</Button>
          </Example>
        </div>
      </Section>
      <Section title="Sizes and forms">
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
          <Example name="link element">
            <Button buttonVariant="link" href="#top">
              Learn more
            </Button>
          </Example>
          <Example name="icon without frame">
            <Button buttonVariant="icon" icon={<ShareIcon size={16} />} iconBorder={false} title="Share" />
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
      </Section>
    </>
  )
}
