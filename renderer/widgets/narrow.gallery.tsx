/*
 * Renders widgets in boxes that switch between 220 and 640 pixels, to show how names, tabs, steps
 * and table heads behave when space runs out. A single width state feeds the inline style of the
 * three examples, so one click resizes them together. The same long name runs through the button,
 * badge, input group, two-line text and table cell, which makes their cuts comparable.
 */
import { useState } from 'react'

import { OnboardingInfo } from '../foundation/tour/onboarding-info.ts'
import { makeTourAlone } from '../foundation/tour/tour-alone.ts'
import { Example, Row, Section } from '../gallery/sheet.tsx'
import { FolderIcon } from '../icons/core/core-icons.ts'
import { Badge, BadgeStyles } from './app/records/badge.tsx'
import { InputGroup } from './app/fields/input-group.tsx'
import { Stepper } from './app/navigation/stepper.tsx'
import { Tabs } from './app/navigation/tabs.tsx'
import { Button } from './corelib/button.tsx'
import { TableCell, TableHeader } from './corelib/tables/table-cells.tsx'
import { Table } from './corelib/tables/table.tsx'
import { TruncatedTextTooltip } from './corelib/texts/text.tsx'
import { TruncatedText } from './corelib/texts/truncated-text.tsx'
import { TwoLines } from './screen/screen.ts'

/**
 * Made once outside the component, so that the context value keeps its identity when a click on
 * the width button renders the page again.
 */
const noTour = makeTourAlone()
/**
 * Has to stay too long for 220 pixels, or the names would fit and show no ellipsis.
 */
const LONG_NAME = 'harbour-4821-development-with-symbols'
/**
 * Each title also serves as its tab's id, so a repeated title would give two tabs the same id.
 */
const devices = ['Xbox', 'Playstation 5', 'Playstation 4', 'Android', 'Nintendo Switch']
const notes = 'Tide solver sleeps later, so docks no longer drop their hulls. The ferry horn plays twice.'

/**
 * The minimum of 0 lets the column become narrower than its content. A plain `1fr` has an
 * automatic minimum, so a long name that does not wrap could push the column past the chosen width
 * instead of being cut.
 */
const column = { display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)' }

/** How widgets shrink when there is little space. */
export default function NarrowPage() {
  // The button compares with 220, so the start value must match for the first click to widen the
  // boxes: 220 becomes 640, then 220 again.
  const [width, setWidth] = useState(220)
  return (
    <OnboardingInfo.Context value={noTour}>
      <TruncatedTextTooltip />
      <Section title="Little room" note="Names end in an ellipsis, and the pointer shows the whole of them.">
        <Row>
          <Button buttonVariant="secondary" onClick={() => setWidth(width === 220 ? 640 : 220)}>
            Change the width
          </Button>
        </Row>
        <Row align="start">
          <Example name="names">
            <div style={{ ...column, justifyItems: 'start', gap: 12, width }} data-panel="names">
              <Button>{`Install ${LONG_NAME}`}</Button>
              <Badge className={BadgeStyles.green}>{`${LONG_NAME} is ready`}</Badge>
              <InputGroup>
                <FolderIcon size={16} />
                {`D:\\kelvo\\builds\\${LONG_NAME}`}
              </InputGroup>
              <TwoLines second={`0.14.2 / Windows / ${LONG_NAME}`}>{LONG_NAME}</TwoLines>
              <Table
                tableContent={() => (
                  <tr>
                    <TableCell>{`Crashed in ${LONG_NAME}`}</TableCell>
                  </tr>
                )}
              />
              <TruncatedText text={notes} maxLines={2} />
            </div>
          </Example>
          <Example name="tabs and steps">
            <div style={{ ...column, gap: 24, width }} data-panel="rows">
              <Tabs tabs={devices.map((title) => ({ id: title, title, content: `${title} devkits` }))} />
              <Stepper items={['Open', 'Upcoming', 'In progress', 'Completed']} activeItem={2} />
            </div>
          </Example>
          <Example name="heads of figures">
            <div style={{ width }}>
              <Table
                tableHead={() => (
                  <tr>
                    <TableHeader className="isNumber">Affected users today</TableHeader>
                    <TableHeader className="isNumber">Events</TableHeader>
                  </tr>
                )}
                tableContent={() => (
                  <tr>
                    <TableCell className="isNumber">88</TableCell>
                    <TableCell className="isNumber">191</TableCell>
                  </tr>
                )}
              />
            </div>
          </Example>
        </Row>
      </Section>
    </OnboardingInfo.Context>
  )
}
