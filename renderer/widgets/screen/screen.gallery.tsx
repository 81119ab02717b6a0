/*
 * Draws a gallery page with examples of the shared screen widgets, imported together as `screen`.
 * `ScreenPage` puts each group of examples into a titled section, and the groups are small
 * components with fixed sample data. Only the choice tiles keep state in this file; the other
 * callbacks do nothing. Some groups are exported, so they can also be rendered without the page.
 */
import { useState } from 'react'
import { MemoryRouter } from 'react-router'

import { Example, Section } from '../../gallery/sheet.tsx'
import { DeviceGroupIcon, WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { GamePadIcon, MonitorOutlineIcon } from '../../icons/core/core-icons.ts'
import { FetchErrorNetwork } from '../../../shared/request/failures.ts'
import { DialogRootElement } from '../app/dialogs/dialog.tsx'
import { Badge, BadgeStyles } from '../app/records/badge.tsx'
import { InitialAvatar } from '../app/records/initial-avatar.tsx'
import { ListItem } from '../app/records/list-item.tsx'
import { SearchBar } from '../app/fields/search-bar.tsx'
import { Stepper } from '../app/navigation/stepper.tsx'
import { Switch } from '../app/choices/switch.tsx'
import { Button } from '../corelib/button.tsx'
import { TabHead, TabLink } from '../corelib/navigation/tabs.tsx'
import { Stage } from '../stage.tsx'
import * as screen from './screen.ts'

/**
 * Fills callbacks whose effect does not matter here, so that the widgets still draw the controls
 * that depend on them.
 */
const nothing = () => {}
/**
 * A sample error without further data. `FailedState` derives its title and message from it,
 * because the example passes neither.
 */
const noService = FetchErrorNetwork.make({})

/**
 * Grid styles for the example groups. `alignItems: 'start'` keeps a short example at its own
 * height beside a tall one.
 */
const halves = { display: 'grid', gridTemplateColumns: '1fr 1fr', gap: '24px 48px', alignItems: 'start' }
/**
 * The later key wins over the spread one, so this differs from `halves` only in its columns.
 */
const thirds = { ...halves, gridTemplateColumns: 'repeat(3, 1fr)' }

/** The widgets that all screens share. */
export default function ScreenPage() {
  // The memory router gives links and breadcrumbs the router context they need, while its history
  // stays in memory and leaves the window's address alone.
  return (
    <MemoryRouter>
      <Section title="Page head" note="Path, title, description, then tabs. Filters follow.">
        <Head />
      </Section>
      <Section title="Surface states" note="Failed, loading, empty: each stands in place of the content.">
        <SurfaceStates />
      </Section>
      <Section title="State band">
        <StateBands />
      </Section>
      <Section title="Choices" note="Hollow; what is chosen is blue.">
        <ChoiceTileExamples />
      </Section>
      <Section title="Properties">
        <Properties />
      </Section>
      <Section title="Settings">
        <Settings />
      </Section>
      <Section title="Disk">
        <Disk />
      </Section>
      <Section title="Small things">
        <SmallThings />
      </Section>
    </MemoryRouter>
  )
}

/**
 * Stacks the three kinds of head in the order a page uses them: title with tabs, filters, then the
 * head of a section.
 */
const Head = () => (
  <div>
    <screen.PageTitle
      title="Crash Insights"
      desc="Explore grouped crash reports collected from all versions and platforms."
      breadcrumbs={[{ to: '/', label: 'Debugging' }]}
      right={<Button buttonVariant="secondary">128 subscriber(s)</Button>}
      bottom={
        <TabHead>
          <TabLink tabId="issues" text="Issues" isActive />
          <TabLink tabId="events" text="Events" />
        </TabHead>
      }
    />
    <screen.FilterBar right={<SearchBar placeholder="Search version or crash" onSubmit={nothing} />}>
      <Button buttonVariant="secondary">Last 14 days</Button>
    </screen.FilterBar>
    <screen.SectionHead note="Click a marker to inspect" right={<Button buttonSize="small">Register</Button>}>
      Registered devices
    </screen.SectionHead>
  </div>
)

/**
 * Four states in three columns, so the last one wraps to a second row. The first `EmptyState`
 * keeps the default picture and offers an action; the second replaces the picture and has no
 * action. `FailedState` draws its refresh button because `onRefresh` is given, even though that
 * function does nothing.
 */
const SurfaceStates = () => (
  <div style={thirds}>
    <screen.FailedState error={noService} onRefresh={nothing} />
    <screen.LoadingState />
    <screen.EmptyState
      title="No channels"
      message="Create your first distribution channel and it will appear here"
      action={<Button buttonSize="small">Create channel</Button>}
    />
    <screen.EmptyState
      picture={<WarningOutlineIcon style={{ color: 'var(--warn)' }} />}
      title="Android SDK is not available on this computer."
      message="Make sure it is installed and then restart the hub"
    />
  </div>
)

const stages = ['Open', 'Upcoming', 'In progress', 'Completed']

/**
 * Covers the variants of the band: the blue one has a `foot`, which also makes it tall, the green
 * one has a button and a badge, and the last one leaves out `colour` and so falls back to "base".
 */
export const StateBands = () => (
  <>
    <screen.StateBand colour="blue" right="Countdown to Upcoming" foot="25 Jan 2027, 06:00 PM - 09:30 PM">
      <Stepper items={stages} activeItem={0} />
    </screen.StateBand>
    <screen.StateBand colour="green" right={<Button>Stop Playtest</Button>}>
      <Badge className={BadgeStyles.green}>In progress</Badge>
    </screen.StateBand>
    <screen.StateBand right={<Button>Archive</Button>}>
      <Badge>Completed</Badge>
    </screen.StateBand>
  </>
)

/**
 * Shows three groups in which several tiles can be chosen, and one with `isSingle`. The tiles hold
 * no choice of their own here: each gets `isChosen` from the state below and reports clicks
 * through `onClick`.
 */
export function ChoiceTileExamples() {
  // One array serves all three multiple-choice groups. This works because no name occurs in two
  // groups; a repeated name would switch both tiles at once. Each group starts with one chosen
  // tile.
  const [chosen, setChosen] = useState(['Windows', 'Device group', 'Mon'])
  // Builds the props that a tile needs from its name alone. The result includes `key`, which
  // callers must take out before they spread the rest.
  const choiceOf = (name: string) => ({
    key: name,
    isChosen: chosen.includes(name),
    children: name,
    // Removes a chosen name or appends a new one, always as a new array so that React renders
    // again. From the initial state, a click on "Linux" gives four names, and a click on "Mon"
    // leaves "Windows" and "Device group".
    onClick: () =>
      setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name]),
  })
  // The single-choice group needs just one name. A click replaces it, and a click on the chosen
  // tile sets the same name again, so the group is never left without a choice.
  const [way, setWay] = useState('By audience')
  return (
    <div style={halves}>
      <screen.ChoiceTiles label="Target platforms" columns={3}>
        {['Windows', 'Linux', 'Android'].map((name) => {
          // React warns when `key` arrives through a spread, so it is split off and passed by
          // itself.
          const { key, ...choice } = choiceOf(name)
          return <screen.ChoiceTile key={key} hasMark {...choice} />
        })}
      </screen.ChoiceTiles>
      <screen.ChoiceTiles label="Deploy to" columns={2}>
        {[
          { name: 'Device', icon: <GamePadIcon size={16} /> },
          { name: 'Device group', icon: <DeviceGroupIcon size={16} /> },
        ].map(({ name, icon }) => {
          // The icon comes from the entry, while the state is still looked up by name.
          const { key, ...choice } = choiceOf(name)
          return <screen.ChoiceTile key={key} icon={icon} {...choice} />
        })}
      </screen.ChoiceTiles>
      <screen.ChoiceTiles label="Repeat on" columns={7}>
        {['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'].map((name) => {
          // These tiles get neither a mark nor an icon, so seven of them fit in one row.
          const { key, ...choice } = choiceOf(name)
          return <screen.ChoiceTile key={key} {...choice} />
        })}
      </screen.ChoiceTiles>
      <screen.ChoiceTiles label="Channels" columns={2} isSingle>
        {['By audience', 'By branch'].map((name) => (
          <screen.ChoiceTile
            key={name}
            hasMark
            isChosen={name === way}
            description="One channel for each group of members"
            onClick={() => setWay(name)}
          >
            {name}
          </screen.ChoiceTile>
        ))}
      </screen.ChoiceTiles>
    </div>
  )
}

/**
 * Shows the default look and the three named ones side by side. "Attached file" has no children,
 * which brings up the placeholder for an unknown value. The copy button gets its text separately,
 * so keep that string equal to the one displayed before it.
 */
export const Properties = () => (
  <div style={halves}>
    <screen.PropertyList>
      <screen.Property name="Build name">harbour-4821</screen.Property>
      <screen.Property name="Build Id">
        bd5c7e90-6a2f-4d09 <screen.CopyButton text="bd5c7e90-6a2f-4d09" />
      </screen.Property>
      <screen.Property name="Attached file" />
    </screen.PropertyList>
    <screen.PropertyList look="figures" title="Build size">
      <screen.Property name="Required">44.6 GB</screen.Property>
      <screen.Property name="Available space (E:\)">18.3 GB</screen.Property>
    </screen.PropertyList>
    <screen.PropertyList look="ruled">
      <screen.Property name="Build ID">bd5c7e90-6a2f-4d09</screen.Property>
      <screen.Property name="Build Status">
        <Badge className={BadgeStyles.green}>Stable</Badge>
      </screen.Property>
    </screen.PropertyList>
    <screen.PropertyList look="small">
      <screen.Property name="Command:">node</screen.Property>
      <screen.Property name="Current Working Directory:">D:\ferrow\tools\asset-index</screen.Property>
    </screen.PropertyList>
  </div>
)

/**
 * Shows the three ways to fill a setting: a control with a description, several lines as children,
 * and a control alone. The switches use `defaultChecked` or nothing, so they keep their own state.
 * Each has an `aria-label`, because `SettingLine` puts the name in a plain span that is not tied
 * to the control.
 */
const Settings = () => (
  <div style={{ width: 592 }}>
    <screen.SettingRow
      title="Limit Download Speed"
      description="You can limit the download speed of build download."
      control={<Switch aria-label="Limit Download Speed" defaultChecked />}
    />
    <screen.SettingRow title="Auto Build Update">
      <screen.SettingLine name="Enable automatic build update while playing">
        <Switch aria-label="While playing" />
      </screen.SettingLine>
      <screen.SettingLine name="Enable automatic build update for all games">
        <Switch aria-label="For all games" defaultChecked />
      </screen.SettingLine>
    </screen.SettingRow>
    <screen.SettingRow title="Cache" control={<Button buttonVariant="secondary">Clear cache</Button>} />
  </div>
)

/**
 * Here `bytes` holds whole gigabytes rather than real byte counts, as in 86 beside "86.1 GB". What
 * matters is the proportion between the parts: with the free space they add up to 953. The `text`
 * values are written by hand and must be changed along with the numbers.
 */
export const Disk = () => (
  <screen.DiskBar
    parts={[
      { name: 'Builds', bytes: 254, text: '254 GB' },
      { name: 'Local cache', bytes: 86, text: '86.1 GB' },
      { name: 'Other', bytes: 372, text: '372 GB' },
    ]}
    free={{ name: 'Free', bytes: 241, text: '241 GB' }}
  />
)

/**
 * Collects the widgets that are too small for a section of their own. The text for `ReadText` is a
 * string expression, because bare braces would be read as JSX and the line breaks would be lost.
 * The waiting dialog needs a root element: `Stage` passes one to its child function, and the
 * provider hands it on to the dialog.
 */
const SmallThings = () => (
  <div style={thirds}>
    <Example name="two lines">
      <screen.TwoLines
        second={
          <>
            0.14.2 / <MonitorOutlineIcon size={14} /> Windows
          </>
        }
      >
        harbour-4821-development
      </screen.TwoLines>
    </Example>
    <Example name="notes">
      <screen.Note type="warning">Broken file</screen.Note>
      <screen.Note type="error">Please verify the new URL first.</screen.Note>
      <screen.Note type="ok">Saved</screen.Note>
      <screen.Note>Playtest channel will use any latest build(s)</screen.Note>
    </Example>
    <Example name="marks">
      <span className="kitLine">
        <screen.Counter count={12} />
        <screen.StatusDot state="ok">Connected</screen.StatusDot>
        <screen.StatusDot state="wait">Connecting</screen.StatusDot>
        <screen.StatusDot state="off">Offline</screen.StatusDot>
      </span>
    </Example>
    <Example name="a text to read">
      <screen.ReadText label="Error" isCode>
        {'{\n  "sign": "PatchErrorFileWrite"\n}'}
      </screen.ReadText>
    </Example>
    <div>
      <screen.ItemList>
        {['Ines Vantablom', 'Odo Marsk'].map((name) => (
          <ListItem
            key={name}
            avatar={<InitialAvatar name={name} size="sm" />}
            title={name}
            subtitle="A member of the art department and of the console partners"
            rightComponent="Owner"
          />
        ))}
      </screen.ItemList>
    </div>
    <Stage height={200}>
      {(element) => (
        <DialogRootElement.Provide value={element}>
          <screen.WaitingDialog
            title="Clearing Smart Builds cache files..."
            message="Please wait while we are clearing your cache files..."
          />
        </DialogRootElement.Provide>
      )}
    </Stage>
  </div>
)
