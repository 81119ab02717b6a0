import type { ComponentType } from 'react'

export interface IconProps {
  className?: string
}

/** Words of the page that another brand may draw in its own way. */
export type Terms = Partial<Record<string, ComponentType>>

export interface GameBranding {
  /** A class name. */
  background: string
  /** An image's address. */
  brandImage: string
}

export interface GameBrandingHelper {
  getBrandingConfig(game: unknown): GameBranding
}

/** What a host page may replace. An absent field, or an empty label, leaves the hub's own. */
export interface UICustomization {
  overrideProductIcon?: ComponentType<IconProps>
  overrideProductIconInNavigationBar?: ComponentType<IconProps>
  overrideProductLabel?: string
  termLabelOverride?: Terms
  gameBrandingOverride?: GameBrandingHelper
  /** Single details of pages. Each page names its keys and checks what it takes from here. */
  pageOverride?: Readonly<Record<string, unknown>>
}
