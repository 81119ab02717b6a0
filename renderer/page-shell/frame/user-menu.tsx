import { Fragment, useRef, useState } from 'react'

import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { getDisplayNameInitial } from '../../foundation/page-utilities/page-utilities.tsx'
import { getRoleName, isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_ATTRIBUTE, CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { LogoutIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem, Popup, RoleBadge } from '../../widgets/screen/screen.ts'
import styles from './user-menu.module.css'

/** Shows the member's initials. A click opens a card with their name, roles and the button to log out. */
export function UserMenu({ onLogout }: { onLogout(): void }) {
  const { user } = useMember()
  const { updateUIState } = useAIAssistantUIState()
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)

  function toggle() {
    setIsOpen(!isOpen)
    updateUIState({ isOpen: false })
  }
  function logOut() {
    setIsOpen(false)
    onLogout()
  }
  return (
    <>
      <button
        ref={button}
        type="button"
        title={user.displayName}
        aria-label={user.displayName}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        className={styles.initials}
        onClick={toggle}
        {...{ [CLICK_DATA_ATTRIBUTE]: CLICK_DATA_EVENTS.GENERAL_PROFILE }}
      >
        {getDisplayNameInitial(user.displayName)}
      </button>
      {isOpen && (
        <Popup
          name={user.displayName}
          anchor={button}
          className={styles.card}
          onClose={() => setIsOpen(false)}
        >
          <div className={styles.who}>
            <Roles roles={user.roles} />
            <h2>{user.displayName}</h2>
            <p>{user.emailAddress}</p>
          </div>
          <DropdownItem onClick={logOut}>
            <LogoutIcon size={16} />
            {t('navigation.usermenu.logout')}
          </DropdownItem>
        </Popup>
      )}
    </>
  )
}

const Roles = ({ roles }: { roles: readonly string[] }) => (
  <div className={styles.roles}>
    {roles.flatMap((role) => {
      const name = getRoleName(role)
      const badge = <RoleBadge isPowerUser={isPowerUser(roles)}>{name}</RoleBadge>
      return name ? [<Fragment key={role}>{badge}</Fragment>] : []
    })}
  </div>
)
