import { useEffect, useEffectEvent, useState } from 'react'

import type { Project } from '../../../shared/api/project-boards/records.ts'
import type { Mutation } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useProjectList } from '../../page-shell/data/replies/tracker.ts'
import { t } from '../../texts/texts.ts'

export interface TrackedGame {
  namespace: string
  gameId: string
  platformId: string
}

interface Board {
  namespace: string
  gameId: string
  projectId: string
  projectName: string
  platformName: string
}

/** Stores in which project a game's tickets are. */
export type StoreBoard = Pick<Mutation<Board, unknown, true>, 'mutate' | 'isLoading'>

interface BoardOptions {
  store: StoreBoard
  /** Called after each attempt to store the project, to load the ticket types again: they depend on the project. */
  onStored(): void
}

/** The project for the new ticket. A change applies to all tickets of the game. */
export function useBoard(game: TrackedGame, { store, onStored }: BoardOptions) {
  const notify = useNotify()
  const [project, setProject] = useState<Project | null>(null)
  const { data, error, fetchData } = useProjectList()

  async function choose(next: Project) {
    setProject(next)
    const { namespace, gameId, platformId: platformName } = game
    await store.mutate(
      { namespace, gameId, platformName, projectId: next.id, projectName: next.name },
      {
        onSuccess: () => notify.success(t('editJiraBoardDialog.notification.successfullyEditJiraBoard')),
        onError: () => notify.warn(t('editJiraBoardDialog.notification.failedEditJiraBoard')),
      },
    )
    onStored()
  }

  const load = () => void fetchData(game, { onSuccess: ({ board }) => board && void choose(board) })
  const open = useEffectEvent(load)
  useEffect(() => open(), [])

  return {
    project,
    projects: data?.projects,
    isStoring: store.isLoading,
    error,
    choose: (next: Project) => void choose(next),
    reload: load,
  }
}
