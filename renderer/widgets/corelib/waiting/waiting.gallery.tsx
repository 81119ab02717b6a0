/*
 * Shows the waiting indicators of both kits, then the text boxes and the divider, each in fixed
 * states that can be compared by eye. Sizes and variants are read from `SpinnerSize` and
 * `TextBoxVariant`, so a value added there appears here without a change.
 */
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { LineDivider } from '../../app/records/line-divider.tsx'
import { Progress } from '../../app/waiting/progress.tsx'
import { Spinner as AppSpinner } from '../../app/waiting/spinner.tsx'
import { Spinner, SpinnerSize } from './spinner.tsx'
import { TextBox, TextBoxVariant } from '../messages/text-box.tsx'
import { ThreeDotsLoading } from './three-dots-loading.tsx'

/**
 * `Progress` is given fractions, not percents: 0.38 is captioned as "38 %", and 0 and 1 show both
 * ends of the bar. Its wrapper sets a width of 200 pixels, so that the bars can be compared. The
 * text boxes repeat one title and message for each variant, and the last one leaves out title and
 * variant to show the defaults with a smaller icon.
 */
export default function WaitingPage() {
  return (
    <>
      <Section title="Waiting">
        <Row>
          <Example name="dots, sm">
            <ThreeDotsLoading loadingSize="sm" />
          </Example>
          <Example name="dots, md">
            <ThreeDotsLoading />
          </Example>
          {Object.values(SpinnerSize).map((size) => (
            <Example key={size} name={`spinner, ${size}`}>
              <Spinner size={size} />
            </Example>
          ))}
          <Example name="with a caption, muted">
            <Spinner size="sm" className="muted">
              Loading
            </Spinner>
          </Example>
          <Example name="app kit">
            <AppSpinner />
          </Example>
        </Row>
        <Row>
          {[0, 0.38, 0.63, 1].map((percentage) => (
            <Example key={percentage} name={`${100 * percentage} %`}>
              <div style={{ width: 200 }}>
                <Progress percentage={percentage} />
              </div>
            </Example>
          ))}
        </Row>
      </Section>
      <Section title="Text box">
        {Object.values(TextBoxVariant).map((variant) => (
          <TextBox
            key={variant}
            messageBoxVariant={variant}
            title="Some symbols are missing"
            message="Upload the symbol files of this build to read its call stacks."
          />
        ))}
        <TextBox message="Without a title, with a smaller icon" iconSize={16} />
      </Section>
      <Section title="Divider">
        <LineDivider />
      </Section>
    </>
  )
}
