/*
 * Tests the theme functions and the provider through the custom properties they leave on the
 * document's body, not through rendered colours. A small consumer shows the current choice as text
 * and offers one accent and one base theme to click. All tests share the one body, so its style
 * has to be emptied after each of them.
 */
import { use } from 'react'
import { afterEach, expect, test } from 'vitest'

import { click, find, render } from '../../testing.tsx'
import { AvailableTheme, CustomTheme } from './color-themes.ts'
import { applyTheme, ThemeSwitchContext, ThemeSwitchProvider } from './theme-switch.tsx'

// Neither `applyTheme` nor an unmount removes variables, so they would otherwise leak into the
// next test and its count.
afterEach(() => document.body.removeAttribute('style'))

const colour = (name: string) => document.body.style.getPropertyValue(`--${name}`)
/**
 * The number of properties set inline on the body, custom ones included.
 */
const written = () => document.body.style.length

function Switches() {
  const { baseTheme, customTheme, baseThemeSwitchHandler, customThemeSwitchHandler } = use(ThemeSwitchContext)
  return (
    <>
      <output>{`${baseTheme} ${customTheme}`}</output>
      <button type="button" onClick={() => customThemeSwitchHandler(CustomTheme.green)}>
        green
      </button>
      <button type="button" onClick={() => baseThemeSwitchHandler(AvailableTheme.lightBase)}>
        light
      </button>
    </>
  )
}

test('the dark theme is the default, and its RGB values are written unchanged', () => {
  applyTheme()
  expect(written()).toBe(11)
  expect(colour('baseCustomBg')).toBe('RGB(35,40,49)')
  expect(colour('baseFixedGameItemDropdownBgNormal')).toBe('RGB(41, 48, 59)')
  expect(colour('baseFixedBorder')).toBe('RGBA(255,255,255,0.12)')
})

test('an accent theme overrides its base theme, and choosing a new base removes it', () => {
  const { unmount } = render(
    <ThemeSwitchProvider>
      <Switches />
    </ThemeSwitchProvider>,
  )
  // The text ends in a space because the accent's name after it is empty.
  expect(find('output').textContent).toBe('DarkBaseMode ')
  click(find('button', 'green'))
  expect([colour('baseCustomBg'), colour('baseCustomTabsTextBorderActive')]).toEqual(['#126153', '#FFFFFF'])
  // The accent does not replace this variable, so the base theme's colour shows through.
  expect(colour('baseFixedTitleBarBg')).toBe('RGB(21,24,29)')

  click(find('button', 'light'))
  expect(find('output').textContent).toBe('LightBaseMode ')
  expect([colour('baseCustomBg'), colour('baseFixedText')]).toEqual(['#FFF6EA', '#121212'])
  // The light theme does not set this variable.
  expect(colour('baseFixedIconHover')).toBe('RGBA(255,255,255,0.6)')
  // The provider's effect has no cleanup, so the light colours outlast it.
  unmount()
  expect(colour('baseCustomBg')).toBe('#FFF6EA')
})

test('an unknown base theme falls back to the dark one', () => {
  // Neither lookup finds "Sepia": the base becomes the dark theme and the accent an empty object,
  // which overrides nothing.
  render(<ThemeSwitchProvider initialState={{ baseTheme: 'Sepia', customTheme: 'Sepia' }} />)
  expect(colour('baseCustomBg')).toBe('RGB(35,40,49)')
})
