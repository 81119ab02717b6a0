import clsx from 'clsx'
import type { ReactNode } from 'react'
import { generatePath, Link, useParams } from 'react-router'

import {
  DEFAULT_NIMBREL_TERM,
  UICustomizationHelper,
  useUICustomization,
} from '../../foundation/customization/customization.tsx'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { ChevronIcon } from '../../icons/core/core-icons.ts'
import { SidebarOfPage } from '../../page-shell/sidebar/sidebar-of-page.tsx'
import { SidebarDivider } from '../../page-shell/sidebar/sidebar-parts.tsx'
import { t } from '../../texts/texts.ts'
import { CorelibTooltip } from '../../widgets/screen/screen.ts'
import styles from './page.module.css'

/** A link back to the list, the version's name and its tabs. */
export function VersionSidebar({ name, children }: { name: string; children: ReactNode }) {
  const { gameId = '' } = useParams()
  return (
    <SidebarOfPage>
      <Link
        to={generatePath(gamePath.versions, { gameId })}
        title={t('AppComponent.versionPage.title')}
        className={clsx('iconButton', styles.back)}
      >
        <ChevronIcon iconDirection="left" size={16} useDefaultColor={false} />
      </Link>
      <SidebarDivider />
      <VersionTitle name={name} />
      <SidebarDivider />
      {children}
    </SidebarOfPage>
  )
}

function VersionTitle({ name }: { name: string }) {
  const terms = { ...DEFAULT_NIMBREL_TERM, ...UICustomizationHelper.getNimbrelTerm(useUICustomization()) }
  return (
    <header className={styles.versionTitle}>
      <h2>{terms['term.version']()}</h2>
      <CorelibTooltip id="version-name" ellipses content={name}>
        <p>{name}</p>
      </CorelibTooltip>
    </header>
  )
}
