import type { SolstenPersona } from '../../../shared/api/solsten/records.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { ExternalLinkIcon, SolstenIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { CorelibTooltip, ExternalLink, TooltipPosition } from '../../widgets/screen/screen.ts'
import styles from './people.module.css'

export const PersonaColumnHeader = () => (
  <span className={styles.persona}>
    {t('playtestPage.table.persona')}
    <CorelibTooltip
      id="persona-solsten-tip"
      parentClassName={styles.persona}
      content={t('playtestTable.header.personaTooltip')}
    >
      <SolstenIcon size={14} />
    </CorelibTooltip>
  </span>
)

export const NoPersona = () => <span className={styles.quiet}>{t('common.undefined')}</span>

/** Only shown in the member's own row, since nobody else can answer for them. */
export const Questionnaire = ({ url }: { url: string }) => (
  <span className={styles.quiet}>
    {t('common.undefined')} (
    <ExternalLink isExternal to={url} className={styles.ask}>
      Take questionnaire
    </ExternalLink>{' '}
    and refresh the table once you completed it)
  </span>
)

interface PersonaAssessmentProps {
  persona: SolstenPersona
  /** Must be unique among the page's tooltips. */
  id: string
}

/** Administrators and developers also get a link and details in a tooltip. */
export function PersonaAssessment({ persona, id }: PersonaAssessmentProps) {
  if (!isPowerUser(useMember().user.roles)) return persona.name
  return (
    <CorelibTooltip
      id={`persona_assessment-${id}`}
      place={TooltipPosition.right}
      delayHide={1000}
      parentClassName={styles.persona}
      content={<Assessment {...persona} />}
    >
      <ExternalLink isExternal to={persona.dashboard_url} className={styles.persona}>
        {persona.name}
        <ExternalLinkIcon size={14} />
      </ExternalLink>
    </CorelibTooltip>
  )
}

function Assessment({ name, index, dashboard_name, demographics, market_potential }: SolstenPersona) {
  const age = t('playtestPage.table.persona.age', { age: demographics.age || '-' })
  return (
    <div className={styles.assessment}>
      <b>{name}</b>
      <span>
        Persona {index || '-'} in {dashboard_name || '-'}
      </span>
      <b>{t('playtestPage.table.persona.demographics')}</b>
      <dl>
        <dt>{t('playtestPage.table.persona.avgAgeTitle')}</dt>
        <dd>{age}</dd>
        <dt>{t('playtestPage.table.persona.avgLocation')}</dt>
        <dd>{demographics.location || '-'}</dd>
      </dl>
      <b>{t('playtestPage.table.persona.market')}</b>
      <dl>
        <dt>{t('playtestPage.table.persona.sizeRange')}</dt>
        <dd>{market_potential.size || '-'}</dd>
        <dt>{t('playtestPage.table.persona.spendRange')}</dt>
        <dd>{market_potential.spend || '-'}</dd>
      </dl>
    </div>
  )
}
