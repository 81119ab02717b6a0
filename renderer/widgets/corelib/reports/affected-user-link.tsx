/*
 * Shows the shortened name of the machine behind a crash, and makes it a link when the user's id
 * is known. The address is put together from the base URL in the corelib state, the game's id and
 * a path that `pageOf` chooses by the start of the user's id.
 */
import { getComputerMachine } from '../../../../shared/api/crash-events/computer-machine.ts'
import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { useCorelibState } from '../../../foundation/hooks/hooks.ts'
import { DesktopChecker } from '../../../foundation/platforms/platforms.ts'
import { gameMenus, mainMenus } from '../../../foundation/vocabulary/web-console-routes.ts'
import { ExternalLink } from '../texts/external-link.tsx'
import styles from './affected-user-link.module.css'
import { Text } from '../texts/text.tsx'

interface AffectedUserLinkProps {
  computerName?: string
  userName?: string
  userId?: string
  gameId: string
}

/** The machine on which a crash happened. Links to the user's page in the web console if there is one. */
export function AffectedUserLink({ gameId, ...machine }: AffectedUserLinkProps) {
  // Read before the early return below, since a hook has to run on every render.
  const { baseUrl } = useCorelibState().corelibState
  const label = <Text typographyStyle="p3">{cutLongText(getComputerMachine(machine))}</Text>
  // An empty id counts as missing, just like undefined.
  if (!machine.userId) return label
  const game = `${baseUrl}/admin/${mainMenus.games}/${gameId}`
  return (
    <ExternalLink
      to={`${game}/${pageOf(machine.userId)}`}
      isExternal={DesktopChecker.isDesktopApp()}
      className={styles.link}
    >
      {label}
    </ExternalLink>
  )
}

/**
 * Ids that start with "device" or "platform", in lower case, belong to the troubled users page.
 * Encoding keeps an id in one path segment: "device/7" becomes "device%2F7".
 */
const pageOf = (userId: string): string =>
  /^(device|platform)/.test(userId)
    ? `${gameMenus.userInsights}/${gameMenus.troubledUsers}/${encodeURIComponent(userId)}`
    : `${gameMenus.userCrash}/${encodeURIComponent(userId)}`
