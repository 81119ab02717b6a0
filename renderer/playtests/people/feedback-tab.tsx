import { useMemo } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { FeedbackListItem } from '../../../shared/api/feedback/records.ts'
import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useAllFeedbackList } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import { FailedState } from '../../widgets/screen/screen.ts'
import { PeopleReport, usePeopleQuery } from './people-report.tsx'
import styles from './people.module.css'
import { NoPersona, PersonaAssessment, PersonaColumnHeader } from './persona-cells.tsx'
import { hasPersona, isFound } from './personas.ts'
import { Player, PlaytestTable } from './playtest-table.tsx'
import { usePersonas } from './use-personas.ts'

const nothing: readonly FeedbackListItem[] = []

interface Row extends FeedbackListItem {
  profile: SolstenProfile | null
}

/** The feedback of the players. */
export function FeedbackTab({ channel }: { channel: ChannelDetail }) {
  const { namespace } = useMember()
  const { persona, search } = usePeopleQuery()
  const gameId = channel.game_id
  // The feedback service uses the channel's id as the playtest's id.
  const read = useAllFeedbackList({ namespace, gameId, playtestId: channel.id })
  const { data = nothing, error, isLoading, isFetching, refetch } = read
  const personas = usePersonas(
    gameId,
    useMemo(() => data.map(({ iam_user_id }) => iam_user_id), [data]),
  )
  const { profileOf, solsten } = personas
  const rows: Row[] = data
    .filter(({ iam_display_name, title }) => isFound([iam_display_name, title], search))
    .map((feedback) => ({ ...feedback, profile: profileOf(feedback.iam_user_id) }))
    .filter(({ profile }) => hasPersona(profile, persona))
  const isIncomplete = isLoading || personas.isLoading
  return (
    <PeopleReport
      gameId={gameId}
      title={
        isLoading
          ? null
          : error
            ? t('AppComponent.playtest.playtestReport.feedback')
            : t('playtestPage.feedbackTotalCount', { feedback: rows.length })
      }
      personas={personas}
      isLoading={isIncomplete}
      placeholder={t('playtestPage.searchFeedback')}
    >
      <PlaytestTable
        isLoading={isIncomplete}
        isFetching={isFetching || personas.isFetching}
        errorMessage={
          error && <FailedState error={error.error} label="Feedback" onRefresh={() => void refetch()} />
        }
        rows={rows}
        keyOf={({ id }) => id}
        columns={[
          {
            header: t('playtestPage.table.player'),
            className: styles.name,
            cell: ({ iam_display_name }) => <Player name={iam_display_name} />,
          },
          ...(solsten.isOn
            ? [
                {
                  header: <PersonaColumnHeader />,
                  className: styles.personaColumn,
                  cell: ({ id, profile }: Row) =>
                    // While a player still has a questionnaire to answer, their persona is not final.
                    profile?.persona && !profile.survey_url ? (
                      <PersonaAssessment persona={profile.persona} id={id} />
                    ) : (
                      <NoPersona />
                    ),
                },
              ]
            : []),
          {
            header: t('playtestPage.table.feedback'),
            cell: ({ title }) => title,
          },
        ]}
      />
    </PeopleReport>
  )
}
