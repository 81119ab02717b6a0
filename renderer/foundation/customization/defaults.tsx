import clsx from 'clsx'

import { NimbrelIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import OverviewStyles from './overview.module.css'
import { TotalVersionLabel } from './total-version-label.ts'
import ProductIconStyles from './product-icon.module.css'
import brandImage from './kelvo-logo-wide.svg'
import type { GameBranding, GameBrandingSource, BrandIconProps, Terms } from './types.ts'

export const DEFAULT_PRODUCT_LABEL = 'Kelvo Hub'

export const DEFAULT_NIMBREL_ICON = ({ className }: BrandIconProps) => <NimbrelIcon className={className} />

export const DEFAULT_NIMBREL_ICON_IN_NAVIGATION_BAR = ({ className }: BrandIconProps) => (
  <NimbrelIcon className={clsx(ProductIconStyles.nimbrelIcon, className)} />
)

export const DEFAULT_NIMBREL_TERM = {
  'term.version': () => t('Nimbrel.term.version'),
  'page.build': () => 'Versions',
  'label.versionListPage.totalVersionLabel': TotalVersionLabel,
} satisfies Terms

export const DEFAULT_GAME_BRANDING: GameBranding = {
  background: OverviewStyles.defaultBackground,
  brandImage,
}

export const DEFAULT_GAME_BRANDING_HELPER: GameBrandingSource = {
  getBrandingConfig: () => DEFAULT_GAME_BRANDING,
}
