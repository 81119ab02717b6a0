/*
 * Renders icons of both sets to static markup and checks what arrives in the HTML: colours,
 * classes, sizes, passed props and ids. Most tests go through `draw`, which parses the markup and
 * reduces it to a few values that the tables of cases compare. No style sheet is applied, so a
 * colour that comes from a class shows up as `currentColor` plus the name of that class.
 */
import type { ReactElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import * as app from './app/app-icons.ts'
import * as core from './core/core-icons.ts'

/**
 * Compared as text, so the spaces and the notation must be those of the attribute.
 */
const softWhite = 'rgb(255 255 255 / 0.85)'

/**
 * Needs a test environment with a `document`. If an icon renders nothing, the class list is empty
 * and the size reads `undefinedxundefined`, so a case fails in its comparison and not with an
 * exception here.
 */
function draw(icon: ReactElement) {
  const page = document.createElement('div')
  page.innerHTML = renderToStaticMarkup(icon)
  const wrapper = page.querySelector('i')
  const picture = page.querySelector('svg')
  // Follows the nesting of `Picture`: the SVG, the group of the grid, then a group for each shape.
  // The child selectors skip paths inside a mask or a clip path, which have colours of their own
  // or none. The last match is the path that is painted on top.
  const painted = [...page.querySelectorAll('svg > g > g > path')].at(-1)
  return {
    classes: [...(wrapper?.classList ?? [])],
    wrapper,
    size: `${picture?.getAttribute('width')}x${picture?.getAttribute('height')}`,
    box: picture?.getAttribute('viewBox'),
    paint: painted?.getAttribute('stroke') ?? painted?.getAttribute('fill'),
  }
}

// A case without `paint` expects `currentColor`, the default in the callback.
test.each([
  { name: 'is white by default', icon: <core.ArrowDownIcon />, paint: softWhite, classes: [] },
  {
    name: 'has the colour of the text without the default colour',
    icon: <core.ArrowDownIcon isUseDefaultColor={false} />,
    classes: [],
  },
  {
    name: 'gets its colour from a class',
    icon: <core.CopyIcon className="wide" />,
    classes: ['text-white', 'wide'],
  },
  {
    name: 'lacks that class without the default colour',
    icon: <core.CopyIcon isUseDefaultColor={false} />,
    classes: [],
  },
  { name: 'has no class if it is the close icon', icon: <core.CloseIcon />, classes: [] },
  { name: 'accepts a colour', icon: <core.PlayersIcon color="red" />, paint: 'red', classes: [] },
  {
    name: 'accepts the older name of the flag',
    icon: <core.AddUserIcon isDefaultColor={false} />,
    classes: [],
  },
  {
    name: 'is rotated by its classes',
    icon: <core.SortIcon direction="up" />,
    paint: '#B8BFCD',
    classes: ['sortIcon', 'up'],
  },
  { name: 'is red if it is a stop sign', icon: <core.StopIcon type="large" />, classes: ['text-red-60'] },
  {
    name: 'has a different red if it is a medium stop sign',
    icon: <core.StopIcon type="medium" />,
    classes: ['text-dust-red-6'],
  },
])('a core icon $name', ({ icon, paint = 'currentColor', classes }) => {
  // `toMatchObject` ignores the other values of `draw` but compares arrays in full, so an extra
  // class or a different order fails.
  expect(draw(icon)).toMatchObject({ paint, classes })
})

// A case without `box` expects the usual grid. The given size of 40 shows whether an icon obeys
// it: `MiniCheckIcon` stays at 8x6, and the sidebar icon stays at 24x24 only when coloured.
test.each([
  { name: 'a size of 24 pixels by default', icon: <core.HomeIcon />, size: '24x24' },
  { name: 'the given size', icon: <core.HomeIcon size={14} />, size: '14x14' },
  { name: 'their own view box', icon: <core.CloseIcon />, size: '24x24', box: '0 0 32 32' },
  { name: 'a fixed size', icon: <core.MiniCheckIcon size={40} />, size: '8x6', box: '0 0 8 6' },
  {
    name: 'a fixed size in colour',
    icon: <core.SettingSidebarIcon type="colored" size={40} />,
    size: '24x24',
  },
  { name: 'any size without colour', icon: <core.SettingSidebarIcon size={40} />, size: '40x40' },
  { name: 'a size of 16 pixels if they are check marks', icon: <app.CheckIcon />, size: '16x16' },
])('icons have $name', ({ icon, size, box = '0 0 24 24' }) => {
  expect(draw(icon)).toMatchObject({ size, box })
})

// Every plain object inherits `constructor`, so a bare lookup by platform name would find
// something for it. The cast lets a direction through that the type forbids.
test.each([
  { name: 'a menu icon without a filled form', icon: <core.DashboardIcon type="filled" /> },
  { name: 'a caret without a direction', icon: <app.CaretIcon title="Open" /> },
  { name: 'a caret to the left', icon: <app.CaretIcon direction={'left' as 'right'} /> },
  { name: 'a platform without a name', icon: <app.PlatformIcon platform="" /> },
  { name: 'an unknown platform', icon: <app.PlatformIcon platform="constructor" /> },
])('$name renders nothing', ({ icon }) => {
  // Empty markup means that the wrapper is missing too, not just the picture.
  expect(renderToStaticMarkup(icon)).toBe('')
})

test('an app icon passes other props on to its wrapper', () => {
  const { wrapper, classes } = draw(
    <app.ArrowIcon title="Back" className={app.IconStyles.iconDirection.left} />,
  )
  expect(wrapper?.title).toBe('Back')
  // The icon's own class comes first, then the one from the caller.
  expect(classes).toEqual([app.IconStyles.icon, app.IconStyles.iconDirection.left])
})

// TypeScript doesn't check spread attributes for excess props, so `title` can be passed here even
// if the type of the icon lacks it.
test('a check mark accepts a style but ignores other props', () => {
  const others = { title: 'Chosen', style: { opacity: 0 } }
  const { wrapper } = draw(<app.CheckIcon {...others} />)
  expect(wrapper?.style.opacity).toBe('0')
  // The DOM property is an empty string if the attribute is missing.
  expect(wrapper?.title).toBe('')
})

test('any fill makes the action dots white, and is not set as an attribute', () => {
  const filled = draw(<app.ActionIcon fill="white" />)
  expect(filled.paint).toBe('white')
  expect(filled.wrapper?.hasAttribute('fill')).toBe(false)
  // `null` counts as no fill, so the dots keep their own colour.
  expect(draw(<app.ActionIcon fill={null} />).paint).toBe('#4C93FF')
})

// The icons share one render because `useId` keeps ids apart only within the same React root.
test('gradients of icons on the same page have different ids', () => {
  const page = document.createElement('div')
  page.innerHTML = renderToStaticMarkup(
    <>
      <core.ColoredChangelistIcon />
      <core.AccountIcon isExternal isUseGradientColor />
      <app.IllustrationSuccessIcon />
      <app.IllustrationErrorIcon />
    </>,
  )
  const ids = [...page.querySelectorAll('[id]')].map(({ id }) => id)
  expect(new Set(ids).size).toBe(ids.length)
  const references = [...page.innerHTML.matchAll(/url\(#([^)]+)\)/g)].map((match) => match[1])
  // Each reference must have its id, but an id without a reference would pass.
  expect(ids).toEqual(expect.arrayContaining(references))
})
