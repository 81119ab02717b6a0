/*
 * Shows the text and tooltip widgets of both kits side by side, to be tried by hand. The texts
 * only carry attributes for their tooltip, so the page mounts one `TruncatedTextTooltip` that
 * serves them. The other core tooltips bring their own bubble, tied to its anchor by an id that
 * must be unique on the page.
 */
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { OneLineText, PopText } from '../../app/texts/pop-text.tsx'
import { Text as AppText } from '../../app/texts/text.tsx'
import { Tooltip } from '../../app/texts/tooltip.tsx'
import { Text, TruncatedTextTooltip } from './text.tsx'
import { CorelibTooltip, InfoTooltipIcon } from './tooltip.tsx'
import { TruncatedText } from './truncated-text.tsx'

/**
 * Has 80 characters, just the default limit of the core `Text`, so its tooltip shows the name
 * without added line breaks.
 */
const long = 'Release candidates for the winter fair, with the new harbour and the night ferry'
/**
 * Comes to 4 times 136, or 544 characters: enough to overflow three lines of 360 pixels, yet below
 * the 2000 letters at which `TruncatedText` shortens a clamped text.
 */
const notes = `${long}. Docks no longer drop their hulls when the tide turns. `.repeat(4)

/**
 * Each kit shows four cases: a name that is too long, one that fits, one with a tooltip of its own
 * that opens even though it fits, and one that expands on a click. The first `CorelibTooltip`
 * passes no delay and so gets the default of 400 ms.
 */
export default function TextPage() {
  return (
    <>
      <TruncatedTextTooltip />
      <Section
        title="Text"
        note="Long names stay on one line. Hovering shows the whole name when it was cut."
      >
        <Row>
          {[Text, AppText].map((Kind, kit) => (
            <Example key={kit} name={kit === 0 ? 'core kit' : 'app kit'}>
              <div style={{ width: 260 }}>
                <Kind>{long}</Kind>
                <Kind>Nightly</Kind>
                <Kind tooltipText="11 Jan 2027, 08:14:51">11 Jan</Kind>
                <Kind withShowMore>{long}</Kind>
              </div>
            </Example>
          ))}
          <Example name="opens below itself">
            <PopText
              style={{ width: 200 }}
              content={<OneLineText text="-lang=en -log -windowed -resx=1280" />}
            />
          </Example>
        </Row>
        <Example name="three lines">
          <div style={{ width: 360 }}>
            <TruncatedText text={notes} />
          </div>
        </Example>
      </Section>
      <Section title="Tooltips">
        <Row>
          <Example name="top, after 400 ms">
            <CorelibTooltip id="gallery-top" content="Subscribe to the channel to access the contents.">
              <span>Hover here</span>
            </CorelibTooltip>
          </Example>
          <Example name="dark, below">
            <CorelibTooltip id="gallery-dark" content="Not installed" type="dark" place="bottom">
              <span>Hover here</span>
            </CorelibTooltip>
          </Example>
          <Example name="information">
            <InfoTooltipIcon tooltipId="gallery-info" content="Members see this name in their list." />
          </Example>
          <Example name="app kit">
            <Tooltip text="Three builds">Hover here</Tooltip>
          </Example>
        </Row>
      </Section>
    </>
  )
}
