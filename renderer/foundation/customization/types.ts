import type { ComponentType } from 'react'

export interface BrandIconProps {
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

export interface GameBrandingSource {
  getBrandingConfig(game: unknown): GameBranding
}

/** What a host page may replace. An absent field, or an empty label, leaves the hub's own. */
export interface UICustomization {
  overrideProductIcon?: ComponentType<BrandIconProps>
  overrideProductIconInNavigationBar?: ComponentType<BrandIconProps>
  overrideProductLabel?: string
  termLabelOverride?: Terms
  gameBrandingOverride?: GameBrandingSource
  /** Single details of pages. Each page names its keys and checks what it takes from here. */
  pageOverride?: Readonly<Record<string, unknown>>
}
