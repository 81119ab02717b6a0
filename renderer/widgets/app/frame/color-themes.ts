/*
 * Defines the colours of two base themes and five accent themes, and a table that finds a theme by
 * its mode name. The base themes also set fixed variables, while the accents have just the four
 * custom ones. An accent alone therefore leaves the text, icon and border colours unset.
 */
import { colorVariables as colors } from '../../../foundation/vocabulary/constants.ts'

/** An accent theme changes the first four. The others are only in the base themes. */
type ThemeVariable =
  | 'baseCustomBg'
  | 'baseCustomClickableBgNormal'
  | 'baseCustomTabsTextBorderActive'
  | 'baseCustomSidebarMenuListBgActive'
  | 'baseFixedText'
  | 'baseFixedIconNormal'
  | 'baseFixedTitleBarBg'
  | 'baseFixedGameItemDropdownBgNormal'
  | 'baseFixedGameItemDropdownBorderNormal'
  | 'baseFixedBorder'
  | 'baseFixedIconHover'

/** CSS colours by variable. */
export type ColorTheme = Readonly<Partial<Record<ThemeVariable, string>>>

/**
 * The values, not the property names, are the keys of the themes table. The same holds for
 * CustomTheme.
 */
export const AvailableTheme = { darkBase: 'DarkBaseMode', lightBase: 'LightBaseMode' } as const

export const CustomTheme = {
  purple: 'DarkCustomPurpleMode',
  orangeSunset: 'DarkCustomOrangeSunsetMode',
  green: 'DarkCustomGreenMode',
  pink: 'DarkCustomPinkMode',
  blue: 'DarkCustomBlueMode',
} as const

/**
 * A mode name, not a theme object: looking it up in themes gives DarkColorTheme.
 */
export const DEFAULT_THEME = AvailableTheme.darkBase

/**
 * Takes channels already joined by commas: '1,2,3' gives 'RGB(1,2,3)'. As a bare triplet, the same
 * palette colour can also take an alpha: rgba('1,2,3', 0.5) gives 'RGBA(1,2,3,0.5)'.
 */
const rgb = (triplet: string) => `RGB(${triplet})`
const rgba = (triplet: string, alpha: number) => `RGBA(${triplet},${alpha})`

/**
 * Takes its colours from the shared palette, so a change there shows up here. The other themes
 * hold literal values of their own.
 */
export const DarkColorTheme: ColorTheme = {
  baseCustomBg: rgb(colors.slate120),
  baseCustomClickableBgNormal: rgba(colors.white, 0.85),
  baseCustomTabsTextBorderActive: rgb(colors.blue8),
  baseCustomSidebarMenuListBgActive: rgb(colors.blue7),
  baseFixedText: rgba(colors.white, 0.85),
  baseFixedIconNormal: rgba(colors.white, 0.85),
  baseFixedTitleBarBg: rgb(colors.slate140),
  baseFixedGameItemDropdownBgNormal: rgb(colors.slate111),
  baseFixedGameItemDropdownBorderNormal: rgba(colors.white, 0.12),
  baseFixedBorder: rgba(colors.white, 0.12),
  baseFixedIconHover: rgba(colors.white, 0.6),
}

/**
 * Repeats #F05454 for the clickable background, the icons and the borders, so these have to change
 * together to keep matching.
 */
export const LightColorTheme: ColorTheme = {
  baseCustomBg: '#FFF6EA',
  baseCustomClickableBgNormal: '#F05454',
  baseCustomTabsTextBorderActive: '#121212',
  baseCustomSidebarMenuListBgActive: '#121212',
  baseFixedText: '#121212',
  baseFixedIconNormal: '#F05454',
  baseFixedTitleBarBg: '#fde8cd',
  baseFixedGameItemDropdownBgNormal: '#F3C5C5',
  baseFixedGameItemDropdownBorderNormal: '#F05454',
  baseFixedBorder: '#F05454',
}

export const BlueColorTheme: ColorTheme = {
  baseCustomBg: '#302387',
  baseCustomClickableBgNormal: '#FF3796',
  baseCustomTabsTextBorderActive: '#00FAAC',
  baseCustomSidebarMenuListBgActive: '#00FAAC',
}

export const DarkPurpleColorTheme: ColorTheme = {
  baseCustomBg: '#46244C',
  baseCustomClickableBgNormal: '#C74B50',
  baseCustomTabsTextBorderActive: '#D49B54',
  baseCustomSidebarMenuListBgActive: '#D49B54',
}

/**
 * Unlike the blue, purple and pink accents, this one has different colours for the active tab and
 * the active sidebar entry.
 */
export const GreenColorTheme: ColorTheme = {
  baseCustomBg: '#126153',
  baseCustomClickableBgNormal: '#9CFFD0',
  baseCustomTabsTextBorderActive: '#FFFFFF',
  baseCustomSidebarMenuListBgActive: '#0E876A',
}

export const PinkColorTheme: ColorTheme = {
  baseCustomBg: '#B91646',
  baseCustomClickableBgNormal: '#DFD8CA',
  baseCustomTabsTextBorderActive: '#105652',
  baseCustomSidebarMenuListBgActive: '#105652',
}

export const SunsetOrangeColorTheme: ColorTheme = {
  baseCustomBg: '#FF1700',
  baseCustomClickableBgNormal: '#FF8E00',
  baseCustomTabsTextBorderActive: '#FFE400',
  baseCustomSidebarMenuListBgActive: '#06FF00',
}

/**
 * Computed keys tie this table to the two lists of names, but a new mode still needs its own entry
 * here. Any other string gives undefined, which the Partial type makes callers handle.
 */
export const themes: Readonly<Partial<Record<string, ColorTheme>>> = {
  [AvailableTheme.darkBase]: DarkColorTheme,
  [AvailableTheme.lightBase]: LightColorTheme,
  [CustomTheme.purple]: DarkPurpleColorTheme,
  [CustomTheme.orangeSunset]: SunsetOrangeColorTheme,
  [CustomTheme.green]: GreenColorTheme,
  [CustomTheme.pink]: PinkColorTheme,
  [CustomTheme.blue]: BlueColorTheme,
}
