/*
 * Builds a gallery page that shows the icons of the core set and the app set, together with their
 * variants. Each set is a module namespace, which `iconsOf` turns into sorted pairs of name and
 * component, so a newly exported function component appears without a change here. A grid draws
 * the pairs at several sizes, except for the app's pictures, which are drawn once at their own
 * size. Icons that need more than a size are left out of the grids by name.
 */
import type { ComponentType, ReactNode } from 'react'

import { Example, Row, Section } from '../gallery/sheet.tsx'
import * as appIcons from './app/app-icons.ts'
import { iconCatalogue } from './app/catalogue.tsx'
import * as coreIcons from './core/core-icons.ts'
import './icons.gallery.css'

const { Direction, IconTypes } = coreIcons
const { IconDirection, IconStyles } = appIcons

/**
 * In pixels. The values are also React keys, so none may occur twice.
 */
const sizes = [12, 16, 20, 24]
/**
 * `CaretIcon` renders nothing without a direction, and `PlatformIcon` needs the name of a
 * platform. The grid passes only a size, so it can't show them.
 */
const needMore = ['CaretIcon', 'PlatformIcon']
/**
 * Matches names that contain one of the words or end in 64, such as `IllustrationErrorIcon`.
 * Without the `g` flag, `test` keeps no position between calls, so both filters of the page can
 * share the pattern.
 */
const pictures = /Illustration|EmptyData|ErrorGeneral|64$/
/**
 * React writes booleans of data attributes out as text, so the other icons get
 * `data-light="false"`. A style rule has to compare the value, not just look for the attribute.
 */
const forLightGrounds = ['DirectionBackIcon', 'DirectionNextIcon']

type AnyIcon = ComponentType<{ size?: number }>
type NamedIcon = [name: string, Icon: AnyIcon]

/**
 * The cast is unchecked. A namespace also holds objects such as `Direction`, and the test for
 * functions removes them. An icon wrapped in `memo` or `forwardRef` is an object too, so it would
 * be missing from the gallery.
 */
function iconsOf(set: object): NamedIcon[] {
  const members = Object.entries(set) as NamedIcon[]
  return members
    .filter(([name, member]) => typeof member === 'function' && !needMore.includes(name))
    .toSorted(([a], [b]) => a.localeCompare(b))
}

/**
 * The names can serve as keys because they are export names of a single module, which can't
 * repeat.
 */
function IconGrid({ icons }: { icons: NamedIcon[] }) {
  return (
    <div className="iconGrid">
      {icons.map(([name, Icon]) => (
        <Example key={name} name={name}>
          <div className="iconSizes" data-light={forLightGrounds.includes(name)}>
            {sizes.map((size) => (
              <Icon key={size} size={size} />
            ))}
          </div>
        </Example>
      ))}
    </div>
  )
}

function Variants({ name, children }: { name: string; children: ReactNode }) {
  return (
    <Example name={name}>
      <div className="iconSizes">{children}</div>
    </Example>
  )
}

/**
 * The core icons share the values of `Direction` but take them as `direction` or `iconDirection`,
 * depending on the icon. `CaretIcon` has its own `IconDirection`.
 */
function DirectionVariants() {
  const { ChevronIcon, DirectionArrowIcon, DoubleChevronIcon, SolidArrowIcon, SortIcon } = coreIcons
  const directions = Object.values(Direction)
  // Pairs of a side and its class. The class alone turns `CaretIconUp`. Its caption lists the
  // sides as fixed text, so it has to be changed along with these entries or their order.
  const turns = Object.entries(IconStyles.iconDirection)
  return (
    <Row>
      <Variants name="DirectionArrowIcon">
        {directions.map((direction) => (
          <DirectionArrowIcon key={direction} direction={direction} />
        ))}
      </Variants>
      <Variants name="ChevronIcon">
        {directions.map((direction) => (
          <ChevronIcon key={direction} iconDirection={direction} />
        ))}
      </Variants>
      <Variants name="DoubleChevronIcon">
        {directions.map((direction) => (
          <DoubleChevronIcon key={direction} iconDirection={direction} />
        ))}
      </Variants>
      <Variants name="SolidArrowIcon">
        {directions.map((direction) => (
          <SolidArrowIcon key={direction} direction={direction} />
        ))}
      </Variants>
      <Variants name="SortIcon">
        {directions.map((direction) => (
          <SortIcon key={direction} direction={direction} />
        ))}
      </Variants>
      <Variants name="CaretIcon">
        {Object.values(IconDirection).map((direction) => (
          <appIcons.CaretIcon key={direction} direction={direction} />
        ))}
      </Variants>
      <Variants name="CaretIconUp, turned right, left, up, down">
        {turns.map(([side, className]) => (
          <appIcons.CaretIconUp key={side} className={className} />
        ))}
      </Variants>
    </Row>
  )
}

/**
 * Both sets have a `WarningIcon`. The plain name is the core one here, and the app's is reached
 * through `appIcons`.
 */
function OtherVariants() {
  const { AccountIcon, GearIcon, SettingSidebarIcon, WarningIcon } = coreIcons
  return (
    <Row>
      <Variants name="WarningIcon, stroke and filled">
        <WarningIcon type={IconTypes.stroke} />
        <WarningIcon type={IconTypes.filled} />
      </Variants>
      <Variants name="SettingSidebarIcon, stroke and coloured">
        <SettingSidebarIcon />
        <SettingSidebarIcon type={IconTypes.colored} />
      </Variants>
      <Variants name="Sidebar: external, gradient">
        <AccountIcon isExternal />
        <AccountIcon isExternal isUseGradientColor />
        <GearIcon isExternal />
        <GearIcon isUseGradientColor />
      </Variants>
      <Variants name="IconStyles: green, red, yellow, grey, highlight">
        <appIcons.CheckCircleIcon className={IconStyles.green} />
        <appIcons.WarningIcon className={IconStyles.red} />
        <appIcons.WarningIcon className={IconStyles.yellow} />
        <appIcons.CloseIcon className={IconStyles.grey} />
        <appIcons.ArrowDownIcon highlight />
      </Variants>
    </Row>
  )
}

/**
 * Only the app set is split by `pictures`. Its two filters are exact opposites, so no icon is lost
 * or shown in both places. The count in the note is taken before the split and includes the
 * pictures.
 */
export default function IconsPage() {
  const core = iconsOf(coreIcons)
  const app = iconsOf(appIcons)
  return (
    <>
      <Section title="Core set" note={`${core.length} icons at 12, 16, 20 and 24 px. Some keep one size.`}>
        <IconGrid icons={core} />
      </Section>
      <Section title="App set" note={`${app.length} icons. The same name may stand for another drawing.`}>
        <IconGrid icons={app.filter(([name]) => !pictures.test(name))} />
      </Section>
      <Section title={iconCatalogue.title} note="What the app kit publishes, in its usual look.">
        <div className="iconGrid">
          {Object.entries(iconCatalogue.entries).map(([name, Entry]) => (
            <Variants key={name} name={name}>
              <Entry />
            </Variants>
          ))}
        </div>
      </Section>
      <Section title="Variants">
        <DirectionVariants />
        <OtherVariants />
      </Section>
      <Section title="Pictures">
        <Row>
          {app
            .filter(([name]) => pictures.test(name))
            .map(([name, Icon]) => (
              <Example key={name} name={name}>
                <Icon />
              </Example>
            ))}
        </Row>
      </Section>
    </>
  )
}
