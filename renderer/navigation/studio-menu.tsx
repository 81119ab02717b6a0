import { namespaceMenus } from '../foundation/vocabulary/web-console-routes.ts'
import { ExternalLinkIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { DropdownItem, DropdownMenu } from '../widgets/screen/screen.ts'
import { RailButton } from './rail.tsx'
import styles from './rail.module.css'
import { StudioAvatar } from './studio-button.tsx'
import { useOpenWebConsole } from './web-console.ts'

const listPages = () => [
  { page: namespaceMenus.games, label: t('namespaceSidebar.dropdown.menu.settings.games') },
  {
    page: namespaceMenus.accessManagement,
    label: t('namespaceSidebar.dropdown.menu.settings.accountManagement'),
  },
  { page: namespaceMenus.userGroup, label: t('namespaceSidebar.dropdown.menu.settings.userGroups') },
  {
    page: namespaceMenus.notification,
    label: t('namespaceSidebar.dropdown.menu.settings.crashNotification'),
  },
  {
    page: namespaceMenus.integrations,
    label: t('namespaceSidebar.dropdown.menu.settings.manageIntegrations'),
  },
  { page: namespaceMenus.usagestats, label: t('namespaceSidebar.dropdown.menu.settings.usageStats') },
]

/** The button of an administrator's current studio. Its menu opens the studio's pages in the web console. */
export function StudioMenu({ namespace }: { namespace: string }) {
  const openWebConsole = useOpenWebConsole()
  return (
    <DropdownMenu
      dropdownClassName={styles.studioMenu}
      customToggle={({ open, toggle }) => (
        <RailButton name={namespace} isActive isOpen={open} onClick={() => toggle()}>
          <StudioAvatar namespace={namespace} hasMenu isOpen={open} />
        </RailButton>
      )}
      items={listPages().map(({ page, label }) => (
        <DropdownItem key={page} onClick={() => openWebConsole(`namespace/${page}`)}>
          <span className="menuRowText">{label}</span>
          <ExternalLinkIcon size={16} className={styles.external} />
        </DropdownItem>
      ))}
    />
  )
}
