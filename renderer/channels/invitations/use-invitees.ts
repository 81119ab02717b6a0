import { useCallback, useEffect, useMemo, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { debounce } from '../../foundation/helpers/helpers.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useUserGroupList, useUserList } from '../../page-shell/data/users.ts'
import { describeGroup, describeUser } from '../sharing/assignees.ts'
import type { Assignee } from '../sharing/assignees.ts'
import { useChannelAccess } from '../sharing/channel-access.ts'
import { findInvitees, onlyFirst, withMembers } from './invitees.ts'

const END_OF_TYPING_MS = 400
const FEW = 20

interface Invitees {
  offered: readonly Assignee[]
  isLoading: boolean
  error: HookError | null
  readAgain(): void
  search(typed: string): void
}

/** The people and groups whom the member can invite. For a private channel, only those who may see it. */
export function useInvitees(channel: ChannelDetail): Invitees {
  const everybody = useStudio(channel.public)
  const viewers = useViewers(channel)
  return channel.public ? everybody : viewers
}

/** If the search matches nobody, everybody is listed. */
function useViewers({ id: channelId, game_id: gameId, public: isPublic }: ChannelDetail): Invitees {
  const { namespace } = useMember()
  const [typed, search] = useState('')
  const access = useChannelAccess({ namespace, gameId, channelId, enabled: !isPublic })
  const { data, error, isFetching, refetch } = access
  const viewers = useMemo(() => withMembers(data ?? []), [data])
  const found = useMemo(() => findInvitees(viewers, typed), [viewers, typed])
  return {
    offered: found.length > 0 ? found : viewers,
    isLoading: isFetching && !data,
    error: isFetching ? null : error,
    readAgain: () => void refetch(),
    search,
  }
}

/** Keeps earlier results, so that typing another letter filters them at once while the next search runs. */
function useStudio(isEnabled: boolean): Invitees {
  const { namespace } = useMember()
  const [typed, setTyped] = useState('')
  const [known, setKnown] = useState<readonly Assignee[]>([])
  const users = useUserList({})
  const groups = useUserGroupList()
  const { fetchData: fetchUsers } = users
  const { fetchData: fetchGroups } = groups

  const ask = useCallback(
    (query: string) => {
      const add = (found: readonly Assignee[]) => setKnown((others) => onlyFirst([...others, ...found]))
      const additionalParams = query === '' ? { query, limit: FEW } : { query }
      void fetchUsers(
        { namespace, additionalParams },
        { onSuccess: ({ data }) => add(data.map(describeUser)) },
      )
      void fetchGroups(
        { namespace, limit: FEW, offset: 0, additionalParams: { query } },
        { onSuccess: ({ data }) => add(withMembers(data.map(describeGroup))) },
      )
    },
    [fetchUsers, fetchGroups, namespace],
  )
  const askLater = useMemo(() => debounce(ask, END_OF_TYPING_MS), [ask])
  useEffect(() => {
    if (isEnabled) ask('')
  }, [isEnabled, ask])
  return {
    offered: useMemo(() => findInvitees(known, typed), [known, typed]),
    isLoading: users.isFetching || groups.isFetching,
    error: users.error ?? groups.error,
    readAgain: () => ask(typed),
    search(text) {
      setTyped(text)
      askLater(text)
    },
  }
}
