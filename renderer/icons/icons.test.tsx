import type { ReactElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import * as app from './app/app-icons.ts'
import * as core from './core/core-icons.ts'

const softWhite = 'rgb(255 255 255 / 0.85)'

function draw(icon: ReactElement) {
  const page = document.createElement('div')
  page.innerHTML = renderToStaticMarkup(icon)
  const wrapper = page.querySelector('i')
  const picture = page.querySelector('svg')
  const painted = [...page.querySelectorAll('svg > g > g > path')].at(-1)
  return {
    classes: [...(wrapper?.classList ?? [])],
    wrapper,
    size: `${picture?.getAttribute('width')}x${picture?.getAttribute('height')}`,
    box: picture?.getAttribute('viewBox'),
    paint: painted?.getAttribute('stroke') ?? painted?.getAttribute('fill'),
  }
}

test.each([
  { name: 'is white by itself', icon: <core.ArrowDownIcon />, paint: softWhite, classes: [] },
  {
    name: 'takes the text colour when told',
    icon: <core.ArrowDownIcon isUseDefaultColor={false} />,
    classes: [],
  },
  {
    name: 'leaves its colour to a class',
    icon: <core.CopyIcon className="wide" />,
    classes: ['text-white', 'wide'],
  },
  { name: 'drops that class when told', icon: <core.CopyIcon isUseDefaultColor={false} />, classes: [] },
  { name: 'starts without a class when it is the close cross', icon: <core.CloseIcon />, classes: [] },
  { name: 'takes a colour', icon: <core.PlayersIcon color="red" />, paint: 'red', classes: [] },
  { name: 'knows an older flag', icon: <core.AddUserIcon isDefaultColor={false} />, classes: [] },
  {
    name: 'turns by its classes',
    icon: <core.SortIcon direction="up" />,
    paint: '#B8BFCD',
    classes: ['sortIcon', 'up'],
  },
  { name: 'is red when it stops anything', icon: <core.StopIcon type="large" />, classes: ['text-red-60'] },
  {
    name: 'has another red for medium stops',
    icon: <core.StopIcon type="medium" />,
    classes: ['text-dust-red-6'],
  },
])('a core icon $name', ({ icon, paint = 'currentColor', classes }) => {
  expect(draw(icon)).toMatchObject({ paint, classes })
})

test.each([
  { name: '24 px', icon: <core.HomeIcon />, size: '24x24' },
  { name: 'the size given', icon: <core.HomeIcon size={14} />, size: '14x14' },
  { name: 'a box of their own', icon: <core.CloseIcon />, size: '24x24', box: '0 0 32 32' },
  { name: 'one size only', icon: <core.MiniCheckIcon size={40} />, size: '8x6', box: '0 0 8 6' },
  {
    name: 'one size when coloured',
    icon: <core.SettingSidebarIcon type="colored" size={40} />,
    size: '24x24',
  },
  { name: 'any size when plain', icon: <core.SettingSidebarIcon size={40} />, size: '40x40' },
  { name: 'less when they tick a row', icon: <app.CheckIcon />, size: '16x16' },
])('icons have $name', ({ icon, size, box = '0 0 24 24' }) => {
  expect(draw(icon)).toMatchObject({ size, box })
})

test.each([
  { name: 'a menu icon without a filled form', icon: <core.DashboardIcon type="filled" /> },
  { name: 'a caret without a direction', icon: <app.CaretIcon title="Open" /> },
  { name: 'a caret to the left', icon: <app.CaretIcon direction={'left' as 'right'} /> },
  { name: 'a platform without a name', icon: <app.PlatformIcon platform="" /> },
  { name: 'a platform that nobody knows', icon: <app.PlatformIcon platform="constructor" /> },
])('$name takes no space', ({ icon }) => {
  expect(renderToStaticMarkup(icon)).toBe('')
})

test('an app icon passes on what it does not use itself', () => {
  const { wrapper, classes } = draw(
    <app.ArrowIcon title="Back" className={app.IconStyles.iconDirection.left} />,
  )
  expect(wrapper?.title).toBe('Back')
  expect(classes).toEqual([app.IconStyles.icon, app.IconStyles.iconDirection.left])
})

test('a check mark passes on its style only', () => {
  const others = { title: 'Chosen', style: { opacity: 0 } }
  const { wrapper } = draw(<app.CheckIcon {...others} />)
  expect(wrapper?.style.opacity).toBe('0')
  expect(wrapper?.title).toBe('')
})

test('the fill of the action dots chooses white, and goes no further', () => {
  const filled = draw(<app.ActionIcon fill="white" />)
  expect(filled.paint).toBe('white')
  expect(filled.wrapper?.hasAttribute('fill')).toBe(false)
  expect(draw(<app.ActionIcon fill={null} />).paint).toBe('#4C93FF')
})

test('icons on one page keep their gradients apart', () => {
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
  expect(ids).toEqual(expect.arrayContaining(references))
})
