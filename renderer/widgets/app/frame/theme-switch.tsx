import { createContext, useLayoutEffect, useMemo, useState } from 'react'
import type { ReactNode } from 'react'

import { DarkColorTheme, DEFAULT_THEME, themes } from './color-themes.ts'
import type { ColorTheme } from './color-themes.ts'

/** Where both name a variable, the override wins. */
export const extend = (base: ColorTheme, override: ColorTheme): ColorTheme => ({ ...base, ...override })

export const extendCustomTheme = (base: ColorTheme, custom: ColorTheme): ColorTheme => extend(base, custom)

/** Writes only what the set names: the other variables keep their colours. */
export function applyTheme(theme: ColorTheme = DarkColorTheme): void {
  for (const [name, colour] of Object.entries(theme)) {
    document.body.style.setProperty(`--${name}`, colour ?? '')
  }
}

interface ThemeChoice {
  baseTheme: string
  /** An accent over the base theme; empty for none. */
  customTheme: string
}

interface ThemeSwitch extends ThemeChoice {
  /** Clears the accent as well. */
  baseThemeSwitchHandler(name: string): void
  customThemeSwitchHandler(name: string): void
}

const initialChoice: ThemeChoice = { baseTheme: DEFAULT_THEME, customTheme: '' }

export const ThemeSwitchContext = createContext<ThemeSwitch>({
  ...initialChoice,
  baseThemeSwitchHandler() {},
  customThemeSwitchHandler() {},
})

interface ThemeSwitchProviderProps {
  initialState?: Partial<ThemeChoice>
  children?: ReactNode
}

/** Gives the page its colours. The choice lives as long as the page, the colours stay when the provider goes. */
export function ThemeSwitchProvider({ initialState, children }: ThemeSwitchProviderProps) {
  const [choice, setChoice] = useState<ThemeChoice>({ ...initialChoice, ...initialState })
  const { baseTheme, customTheme } = choice

  // Before the first picture, which would otherwise show without colours
  useLayoutEffect(() => {
    applyTheme(extendCustomTheme(themes[baseTheme] ?? DarkColorTheme, themes[customTheme] ?? {}))
  }, [baseTheme, customTheme])

  const value = useMemo(
    () => ({
      ...choice,
      baseThemeSwitchHandler: (name: string) => setChoice({ baseTheme: name, customTheme: '' }),
      customThemeSwitchHandler: (name: string) => setChoice((current) => ({ ...current, customTheme: name })),
    }),
    [choice],
  )
  return <ThemeSwitchContext value={value}>{children}</ThemeSwitchContext>
}
