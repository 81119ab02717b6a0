/*
 * Draws the navigation widgets side by side with sample data, so that their looks and states can
 * be compared on one page. The page component supplies what the widgets take from their
 * surroundings: an in-memory router for links and highlighting, and the tour info that the app's
 * Tabs look up through context. Widgets that keep their own selection, such as Tabs, are used
 * directly. The controlled ones are wrapped in small components (CoreTabs, Runs, Choices) that
 * hold the selection in state and pass it back down on each render.
 */
import { useState } from 'react'
import { MemoryRouter } from 'react-router'

import { OnboardingInfo } from '../../../foundation/tour/onboarding-info.ts'
import { makeTourAlone } from '../../../foundation/tour/tour-alone.ts'
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { GamePadIcon, MonitorOutlineIcon } from '../../../icons/core/core-icons.ts'
import {
  Breadcrumb,
  BreadcrumbItem,
  BreadcrumbItemDropdown,
  BreadcrumbItemLink,
} from '../../corelib/navigation/breadcrumb.tsx'
import { Button } from '../../corelib/button.tsx'
import { DropdownContent, DropdownItem } from '../../corelib/menus/dropdown.tsx'
import { PageTitle } from '../../corelib/navigation/page-title.tsx'
import { SubSidebar, SubSidebarItem } from '../../corelib/navigation/sub-sidebar.tsx'
import { Tab, TabContent, TabHead, TabLink, TabPane } from '../../corelib/navigation/tabs.tsx'
import { TruncatedTextTooltip } from '../../corelib/texts/text.tsx'
import { Accordion } from './accordion.tsx'
import { Badge, BadgeStyles } from '../records/badge.tsx'
import { Collapsible } from './collapsible.tsx'
import {
  NavigationMenuItem,
  NavigationMenuItemShell,
  NavigationSubMenuItem,
} from './navigation-menu-item.tsx'
import { Stepper } from './stepper.tsx'
import { Tabs } from './tabs.tsx'

/**
 * Created once for the module, so a new render of the page hands the context the same object and
 * its readers keep their tour state.
 */
const info = makeTourAlone()
/**
 * Drawn with activeItem 0, 1 and 3. With 1, "Open" gets a check mark, "In progress" is current
 * with marker 2, and "Completed" shows 3. With 3, which equals the length, no step is current and
 * each has a check mark. Stepper uses the labels as keys, so they must differ.
 */
const stages = ['Open', 'In progress', 'Completed']
/**
 * Makes the submenu entries clickable without an effect; which of them looks active is fixed by
 * isActive in the markup.
 */
const nothing = () => {}

/**
 * Tabs starts on the first id, "tracks", as no storage key is passed. The "log" tab draws loading
 * dots beside its title but can still be opened, while "recorder" is disabled, so a click cannot
 * bring up its empty content.
 */
const tabs = [
  { id: 'tracks', title: 'Tracks', content: 'Six tracks' },
  { id: 'statistics', title: 'Statistics', content: '128 subscribers' },
  { id: 'log', title: 'Log', content: 'Empty', loading: true },
  { id: 'recorder', title: 'Flight Recorder', content: '', isDisabled: true },
]

/**
 * The starting path matters: /versions/0.14.2 lies below /versions, so the "Manage" menu item is
 * highlighted and "Dashboard" is not. The router has to enclose the breadcrumbs and menu items,
 * because they render links.
 */
export default function NavigationPage() {
  return (
    <MemoryRouter initialEntries={['/versions/0.14.2']}>
      <OnboardingInfo.Context value={info}>
        <TruncatedTextTooltip />
        <Section title="Tabs">
          <Row>
            <Example name="app kit">
              <Tabs tabs={tabs} />
            </Example>
            <Example name="in a panel">
              <Tabs
                activeColor="blue"
                tabs={[
                  { id: 'activity', title: 'Activity', content: 'Two new messages' },
                  { id: 'invitation', title: 'Invitation', content: 'Nobody has invited you' },
                ]}
              />
            </Example>
            <Example name="core kit">
              <CoreTabs />
            </Example>
          </Row>
        </Section>
        <Section title="Steps">
          {[0, 1, 3].map((activeItem) => (
            <Stepper key={activeItem} items={stages} activeItem={activeItem} />
          ))}
        </Section>
        <Section title="Headings and paths">
          <PageTitle
            title="Assertion failed: hullIndex < hulls.size(), hull released while its island was awake"
            desc="11 Jan 2027, 09:41:20"
            breadcrumbs={[
              { to: '/crash', label: 'Crash Insights' },
              { to: '/issue', label: 'Issue' },
            ]}
            right={<Button buttonVariant="secondary">Analyze</Button>}
          />
          <Breadcrumb>
            <BreadcrumbItem label="Hitches" />
            <BreadcrumbItemLink label={{ to: '/version', text: '0.14.2' }} />
            <BreadcrumbItemDropdown
              label={{ to: '/build', text: 'harbour-4821' }}
              dropdownContent={
                <DropdownContent>
                  {['harbour-4795', 'harbour-4760'].map((build) => (
                    <DropdownItem key={build}>{build}</DropdownItem>
                  ))}
                </DropdownContent>
              }
            />
          </Breadcrumb>
        </Section>
        <Section title="Beside the page">
          <Row align="start">
            <Example name="events of an issue">
              <SubSidebar>
                <SubSidebarItem
                  isSelected
                  icon={<MonitorOutlineIcon size={16} />}
                  title="harbour-4821"
                  subtitle="11 Jan 2027, 09:41:20"
                />
                <SubSidebarItem
                  icon={<GamePadIcon size={16} />}
                  title="harbour-4821-development-with-symbols"
                  subtitle="11 Jan 2027, 08:31:15"
                  tag="DEBUG"
                />
                <SubSidebarItem title="harbour-4795" subtitle="10 Jan 2027, 23:58:36" status="released" />
                <SubSidebarItem title="harbour-4790" subtitle="10 Jan 2027, 22:17:51" status="unsetenvar" />
              </SubSidebar>
            </Example>
            <Example name="a version’s menu">
              <div style={{ width: 200 }}>
                <NavigationMenuItemShell>
                  <NavigationMenuItem to="/dashboard" textItem="Dashboard" />
                  <NavigationMenuItem to="/versions" textItem="Manage" />
                  <NavigationSubMenuItem isActive onClick={nothing}>
                    Builds
                  </NavigationSubMenuItem>
                  <NavigationSubMenuItem onClick={nothing}>Symbols</NavigationSubMenuItem>
                </NavigationMenuItemShell>
              </div>
            </Example>
            <Example name="accordion">
              <Runs />
            </Example>
            <Example name="collapsible">
              <Choices />
            </Example>
          </Row>
        </Section>
      </OnboardingInfo.Context>
    </MemoryRouter>
  )
}

/**
 * Shows that the core kit leaves the selection to its caller: each TabLink reports its tabId
 * through changeTab, and the new state decides which link and which pane are active. The video
 * link has neither a handler nor a pane, which is fine only because it is disabled.
 */
function CoreTabs() {
  // Holds a lower-case id, not a label. "Callstack" becomes "callstack" for tabId, and the panes
  // compare with the same literal, so a renamed label needs its pane condition changed too.
  const [active, setActive] = useState('callstack')
  return (
    <div style={{ width: 400, height: 72 }}>
      <Tab>
        <TabHead>
          {['Callstack', 'General'].map((text) => (
            <TabLink
              key={text}
              tabId={text.toLowerCase()}
              text={text}
              isActive={text.toLowerCase() === active}
              changeTab={setActive}
            />
          ))}
          <TabLink tabId="video" text="Crash Video" isDisabled tooltip="This crash has none" />
        </TabHead>
        <TabContent>
          <TabPane isActive={active === 'callstack'}>tide::Solver::ResolveHull</TabPane>
          <TabPane isActive={active === 'general'}>Windows, 32 GB</TabPane>
        </TabContent>
      </Tab>
    </div>
  )
}

/**
 * Keeps at most one run open. The last item has no onClick, so it stays closed whatever happens to
 * the others.
 */
function Runs() {
  // An index into the list, not an exit code: 1 opens the second item, whose code is 3. Clicking
  // that item again stores -1, which matches no index and closes it; clicking the first stores 0,
  // which opens one and closes the other in the same render.
  const [open, setOpen] = useState(1)
  return (
    <Accordion.Shell style={{ width: 240 }}>
      {[0, 3].map((code, index) => (
        <Accordion.Item
          key={code}
          open={open === index}
          onClick={() => setOpen(open === index ? -1 : index)}
          header={
            <Badge className={code ? BadgeStyles.red : BadgeStyles.green}>{`exit code: ${code}`}</Badge>
          }
          body={<p style={{ paddingBottom: 12 }}>12 lines of output</p>}
        />
      ))}
      <Accordion.Item open={false} header="Not run yet" body="" />
    </Accordion.Shell>
  )
}

/**
 * Works like a radio group, unlike the accordion above: a click on the active block stores the
 * same name again, so one block is open at any time.
 */
function Choices() {
  // Must equal one of the two names in the list below, or both blocks would start closed.
  const [chosen, setChosen] = useState('Existing channel')
  return (
    <div style={{ width: 240 }}>
      {['Existing channel', 'New channel'].map((choice) => (
        <Collapsible
          key={choice}
          active={chosen === choice}
          onClick={() => setChosen(choice)}
          header={<Collapsible.Header title={choice} />}
          content={<Collapsible.Content>Nightly, 6 tracks</Collapsible.Content>}
        />
      ))}
    </div>
  )
}
