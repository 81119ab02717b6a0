import type { ComponentType } from 'react'

export interface BrandIconProps {
  className?: string
}

/** Terms that another brand may replace with its own component. */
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

/** What a host page may replace. For an absent field or an empty label, the hub uses its own. */
export interface UICustomization {
  overrideProductIcon?: ComponentType<BrandIconProps>
  overrideProductIconInNavigationBar?: ComponentType<BrandIconProps>
  overrideProductLabel?: string
  termLabelOverride?: Terms
  gameBrandingOverride?: GameBrandingSource
  /** Single values of pages. Each page defines its keys and checks what it reads from here. */
  pageOverride?: Readonly<Record<string, unknown>>
}
