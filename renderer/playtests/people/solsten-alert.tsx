import clsx from 'clsx'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { cleanURL } from '../../foundation/helpers/helpers.ts'
import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { SolstenIcon } from '../../icons/core/core-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/screen/screen.ts'
import styles from './people.module.css'
import type { Solsten } from './use-personas.ts'

interface SolstenAlertProps {
  gameId: string
  solsten: Solsten
}

/**
 * Shows where the personas come from, or what has to be set up first. Only administrators see the latter, since only
 * they can change it.
 */
export function SolstenAlert({ gameId, solsten }: SolstenAlertProps) {
  const { isConnected, isCompanyKnown, isFetchingAudience, genre, dashboard } = solsten
  const isAdmin = isAdminUser(useMember().user.roles)
  if (!isAdmin && !(isConnected && genre?.name)) return null
  // No loading state here: the result is usually a short line beside the heading.
  if (isFetchingAudience || !isCompanyKnown) return null

  const isChosen = isConnected && Boolean(genre?.name || dashboard?.name)
  return (
    <div className={clsx(styles.audience, !isChosen && styles.isToDo)}>
      <SolstenIcon size={16} />
      <span>
        <Message {...solsten} />
      </span>
      {isAdmin && <SetUp gameId={gameId} {...solsten} />}
    </div>
  )
}

function Message({ isConnected, genre, dashboard }: Solsten) {
  if (isConnected && !genre && !dashboard) {
    return t('solstenAlert.setupAudienceRefresh')
  }
  const strong = { '1.0': <b /> }
  if (isConnected && genre?.name) {
    const values = { genreName: genre.name }
    return <RichText i18nKey="solstenAlert.solstenGenreConnected" values={values} components={strong} />
  }
  if (isConnected && dashboard?.name) {
    const values = { dashboardName: dashboard.name }
    return <RichText i18nKey="solstenAlert.solstenDashboardConnected" values={values} components={strong} />
  }
  return <RichText i18nKey="solstenAlert.solstenNotIntegratedYet" components={{ 1: <b /> }} />
}

/** A link to the settings in the web console. */
function SetUp({ gameId, isConnected, genre, dashboard }: Solsten & { gameId: string }) {
  const { NIMBREL_BASE_URL: baseUrl } = useAppVars().vars
  if (isConnected && (genre || dashboard)) return null
  const page = isConnected
    ? `/admin/games/${gameId}/settings/game-integration`
    : '/admin/namespace/integrations/solsten'
  return (
    <Button
      buttonVariant={ButtonVariant.secondary}
      buttonSize={ButtonSize.small}
      href={cleanURL(baseUrl + page)}
      target="_blank"
    >
      {isConnected ? t('solstenAlert.button.selectAudience') : t('solstenAlert.button.setup')}
    </Button>
  )
}
