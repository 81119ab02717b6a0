/**
 * Lets a host page show the hub under another brand without changing its screens. The hub itself provides no
 * customization, so its own defaults apply.
 */
import { createContext, use } from 'react'
import type { ReactNode } from 'react'

import {
  DEFAULT_GAME_BRANDING_HELPER,
  DEFAULT_NIMBREL_ICON,
  DEFAULT_NIMBREL_ICON_IN_NAVIGATION_BAR,
  DEFAULT_PRODUCT_LABEL,
} from './defaults.tsx'
import type { BrandIconProps, UICustomization } from './types.ts'

export {
  DEFAULT_GAME_BRANDING,
  DEFAULT_GAME_BRANDING_HELPER,
  DEFAULT_NIMBREL_ICON,
  DEFAULT_NIMBREL_ICON_IN_NAVIGATION_BAR,
  DEFAULT_NIMBREL_TERM,
} from './defaults.tsx'
export type { UICustomization } from './types.ts'

export const UICustomizationContext = createContext<UICustomization>({})

export const useUICustomization = (): UICustomization => use(UICustomizationContext)

const getProductIcon = ({ overrideProductIcon }: UICustomization) =>
  overrideProductIcon ?? DEFAULT_NIMBREL_ICON

const getProductIconInNavigationBar = ({ overrideProductIconInNavigationBar }: UICustomization) =>
  overrideProductIconInNavigationBar ?? DEFAULT_NIMBREL_ICON_IN_NAVIGATION_BAR

function renderProductIcon(customization: UICustomization, props: BrandIconProps = {}): ReactNode {
  const Icon = getProductIcon(customization)
  return <Icon {...props} />
}

function renderProductIconInNavigationBar(
  customization: UICustomization,
  props: BrandIconProps = {},
): ReactNode {
  const Icon = getProductIconInNavigationBar(customization)
  return <Icon {...props} />
}

const getProductLabel = ({ overrideProductLabel }: UICustomization): string =>
  overrideProductLabel || DEFAULT_PRODUCT_LABEL

export const UICustomizationHelper = {
  getProductIcon,
  getProductIconInNavigationBar,
  renderProductIcon,
  renderProductIconInNavigationBar,
  getProductLabel,
  renderProductLabel: getProductLabel,
  /** Returns a copy. For missing keys, callers fall back to `DEFAULT_NIMBREL_TERM`. */
  getNimbrelTerm: ({ termLabelOverride }: UICustomization) => ({ ...termLabelOverride }),
  getGameBrandingHelper: ({ gameBrandingOverride }: UICustomization) =>
    gameBrandingOverride ?? DEFAULT_GAME_BRANDING_HELPER,
  /** Returns a copy. For missing keys, callers fall back to their page's own value. */
  getPageOverride: ({ pageOverride }: UICustomization) => ({ ...pageOverride }),
}
