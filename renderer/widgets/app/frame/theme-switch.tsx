import { createContext, useLayoutEffect, useMemo, useState } from 'react'
import type { ReactNode } from 'react'

import { DarkColorTheme, DEFAULT_THEME, themes } from './color-themes.ts'
import type { ColorTheme } from './color-themes.ts'

/** Variables in both themes take the override's colour. */
export const extend = (base: ColorTheme, override: ColorTheme): ColorTheme => ({ ...base, ...override })

export const extendCustomTheme = (base: ColorTheme, custom: ColorTheme): ColorTheme => extend(base, custom)

/** Sets only the variables of this theme. All others keep their colours. */
export function applyTheme(theme: ColorTheme = DarkColorTheme): void {
  for (const [name, colour] of Object.entries(theme)) {
    document.body.style.setProperty(`--${name}`, colour ?? '')
  }
}

interface ThemeChoice {
  baseTheme: string
  /** An accent theme on top of the base theme. Empty for none. */
  customTheme: string
}

interface ThemeSwitch extends ThemeChoice {
  /** Also removes the accent theme. */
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

/** Sets the page's colours. The choice is lost on a reload. The colours stay when the provider unmounts. */
export function ThemeSwitchProvider({ initialState, children }: ThemeSwitchProviderProps) {
  const [choice, setChoice] = useState<ThemeChoice>({ ...initialChoice, ...initialState })
  const { baseTheme, customTheme } = choice

  // Before the first paint, which would otherwise have no colours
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
