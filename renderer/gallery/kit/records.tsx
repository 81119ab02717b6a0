/*
 * Shows navigation, badges, tags, waiting indicators and tables with constant sample data. The
 * sections are independent of each other and can be rendered in any order. What they share is set
 * up at module level: an empty handler, a tour object for the context, and a small builder for
 * tabs.
 */
import { OnboardingInfo } from '../../foundation/tour/onboarding-info.ts'
import { makeTourAlone } from '../../foundation/tour/tour-alone.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { Badge, BadgeStyles } from '../../widgets/app/records/badge.tsx'
import { InitialAvatar } from '../../widgets/app/records/initial-avatar.tsx'
import { Progress, ProgressFillClassNames } from '../../widgets/app/waiting/progress.tsx'
import { Stepper } from '../../widgets/app/navigation/stepper.tsx'
import { Tabs } from '../../widgets/app/navigation/tabs.tsx'
import { Badge as CoreBadge, BadgeType } from '../../widgets/corelib/texts/badge.tsx'
import { Breadcrumb, BreadcrumbItem } from '../../widgets/corelib/navigation/breadcrumb.tsx'
import { Pagination } from '../../widgets/corelib/tables/pagination.tsx'
import { Spinner } from '../../widgets/corelib/waiting/spinner.tsx'
import { TableStates } from '../../widgets/corelib/tables/tables.gallery.tsx'
import { Tag } from '../../widgets/corelib/texts/tag.tsx'
import { ThreeDotsLoading } from '../../widgets/corelib/waiting/three-dots-loading.tsx'
import { Example, Row, Section } from '../sheet.tsx'

const nothing = () => {}
/**
 * Made once for the module, so the context value keeps its identity when the section renders
 * again.
 */
const noTour = makeTourAlone()

/**
 * The title serves as the `id` too, so titles within one set of tabs must differ. `state` is
 * spread last and adds to or replaces the defaults: `tab('Log', { loading: true })` gives `{ id:
 * 'Log', title: 'Log', content: null, loading: true }`.
 */
const tab = (title: string, state = {}) => ({ id: title, title, content: null, ...state })

/**
 * The context is provided around the whole section, so whatever reads the tour inside gets
 * `noTour`. The pagination sample has an incomplete last page: 191 entries at 20 a page fill nine
 * pages and leave 11 for a tenth. Its `changePage` does nothing, so the current page stays at 1.
 */
export const WaysAround = () => (
  <OnboardingInfo.Context value={noTour}>
    <Section title="Ways around">
      <Row>
        <Example name="tabs">
          <Tabs
            tabs={[
              tab('Tracks'),
              tab('Statistics'),
              tab('Log', { loading: true }),
              tab('Flight Recorder', { isDisabled: true }),
            ]}
          />
        </Example>
        <Example name="tabs in a panel">
          <Tabs activeColor="blue" tabs={[tab('Activity'), tab('Invitation')]} />
        </Example>
      </Row>
      <Row>
        <Example name="steps">
          <Stepper items={['Open', 'In progress', 'Completed']} activeItem={1} />
        </Example>
        <Example name="pages">
          <Pagination currentPage={1} changePage={nothing} limitPerPage={20} totalData={191} />
        </Example>
        <Example name="path">
          <Breadcrumb>
            <BreadcrumbItem label="Crash Insights" />
            <BreadcrumbItem label="Issue" />
          </Breadcrumb>
        </Example>
      </Row>
    </Section>
  </OnboardingInfo.Context>
)

/**
 * Keys must be names in `BadgeStyles`, since each is used to look up a class there; the values are
 * just sample texts.
 */
const states = {
  base: 'Offline',
  green: 'Connected',
  yellow: 'Upcoming',
  red: 'exit code: 3',
  blue: 'BETA',
  deepBlue: 'Open',
} as const

/**
 * `Object.entries` types its keys as plain strings, so the cast brings back the known names for
 * the lookup in `BadgeStyles`. The second example walks through the values of `BadgeType` itself,
 * using each as key, type and label, so a type added there appears here without a change.
 */
export const BadgesAndTags = () => (
  <Section
    title="Badges and tags"
    note="Solid colour belongs to the studio. The hub’s own states are dark grounds with light text."
  >
    <Row>
      <Example name="state, 20">
        <span className="kitLine">
          {Object.entries(states).map(([colour, text]) => (
            <Badge key={colour} className={BadgeStyles[colour as keyof typeof states]}>
              {text}
            </Badge>
          ))}
        </span>
      </Example>
      <Example name="state, 16">
        <span className="kitLine">
          {Object.values(BadgeType).map((type) => (
            <CoreBadge key={type} type={type} size="xs" label={type} />
          ))}
        </span>
      </Example>
    </Row>
    <Row>
      <Example name="pair">
        <span className="kitLine">
          <Tag label="Users" value="88" />
          <Tag label="Ticket" value="Create" onClick={nothing} />
        </span>
      </Example>
      <Example name="avatars">
        <span className="kitLine">
          <InitialAvatar name="TQ" concatName={false} size="sm" />
          <InitialAvatar name="qu" concatName={false} isCircle={false} />
          <InitialAvatar name="bo" concatName={false} isCircle={false} size="lg" />
          <InitialAvatar avatar={<PlusIcon size={20} />} isCircle={false} />
        </span>
      </Example>
    </Row>
  </Section>
)

/**
 * Class names for the fill of a progress bar; the bar called "moving" gets neither and keeps the
 * default.
 */
const { paused, unknownLength } = ProgressFillClassNames

/**
 * The bars do not advance, as each has a constant `percentage`. The one of unknown length is given
 * a value as well, 0.4, and differs from the others through its fill class.
 */
export const Waiting = () => (
  <Section title="Waiting">
    <Row>
      <Example name="moving">
        <Progress percentage={0.63} className="kitProgress" />
      </Example>
      <Example name="paused">
        <Progress percentage={0.38} fillClassName={paused} className="kitProgress" />
      </Example>
      <Example name="length unknown">
        <Progress percentage={0.4} fillClassName={unknownLength} className="kitProgress" />
      </Example>
      <Example name="dots, sm">
        <ThreeDotsLoading loadingSize="sm" />
      </Example>
      <Example name="dots, md">
        <ThreeDotsLoading />
      </Example>
      <Example name="spinner">
        <span className="kitLine">
          <Spinner size="sm" />
          <Spinner />
          <Spinner size="lg" />
        </span>
      </Example>
    </Row>
  </Section>
)

/**
 * The examples come from the gallery page for tables, so edit them there.
 */
export const Tables = () => (
  <Section title="Tables, four states">
    <TableStates />
  </Section>
)
