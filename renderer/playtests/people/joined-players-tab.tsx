import { useMemo } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { useSubscribers } from '../../channels/sharing/sharing.ts'
import { isGuestUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { FailedState } from '../../widgets/screen/screen.ts'
import { PeopleReport, usePeopleQuery } from './people-report.tsx'
import styles from './people.module.css'
import { NoPersona, PersonaAssessment, PersonaColumnHeader, Questionnaire } from './persona-cells.tsx'
import { hasPersona, isFound } from './personas.ts'
import { Player, PlaytestTable } from './playtest-table.tsx'
import { usePersonas } from './use-personas.ts'

interface Row {
  id: string
  name: string
  profile: SolstenProfile | null
}

/** Lists everybody who has subscribed to the playtest. */
export function JoinedPlayersTab({ channel }: { channel: ChannelDetail }) {
  const { namespace } = useMember()
  const { persona, search } = usePeopleQuery()
  const gameId = channel.game_id
  const { data, error, isFetching, refetch } = useSubscribers({ namespace, gameId, channelId: channel.id })
  const personas = usePersonas(
    gameId,
    useMemo(() => data?.map(({ id }) => id), [data]),
  )
  const { profileOf, solsten } = personas
  const rows: Row[] = (data ?? [])
    .filter(({ name }) => isFound([name], search))
    .map(({ id, name }) => ({ id, name, profile: profileOf(id) }))
    .filter(({ profile }) => hasPersona(profile, persona))
  const isLoading = (!data && !error) || personas.isLoading
  return (
    <PeopleReport
      gameId={gameId}
      title={
        data
          ? t('playtestPage.playtestersTotal', { players: data.length })
          : error && t('AppComponent.playtest.playtestReport.playtesters')
      }
      personas={personas}
      isLoading={isLoading}
      placeholder={t('playtestPage.searchUser')}
      clickData={CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_SEARCH_PLAYER_NAME}
    >
      <PlaytestTable
        isLoading={isLoading}
        isFetching={isFetching || personas.isFetching}
        errorMessage={
          error && <FailedState error={error.error} label="Playtesters" onRefresh={() => void refetch()} />
        }
        rows={rows}
        keyOf={({ id }) => id}
        columns={[
          {
            header: t('playtestPage.table.player'),
            className: styles.half,
            cell: ({ name }) => <Player name={name} />,
          },
          ...(solsten.isOn
            ? [
                {
                  header: <PersonaColumnHeader />,
                  cell: ({ profile }: Row) => <PersonaOf profile={profile} />,
                },
              ]
            : []),
        ]}
      />
    </PeopleReport>
  )
}

function PersonaOf({ profile }: { profile: SolstenProfile | null }) {
  const { user } = useMember()
  if (!profile || isGuestUser(user.roles)) return <NoPersona />
  const { persona, survey_url: survey, external_id: player } = profile
  if (persona) return <PersonaAssessment persona={persona} id={player} />
  return survey && player === user.userId ? <Questionnaire url={survey} /> : <NoPersona />
}
