import { useCallback, useState } from 'react'

import { useInstalledBuild } from '../../installation-orchestration/installation-orchestration.ts'
import type { CardToken } from '../../installation-orchestration/installation-orchestration.ts'
import { BUILD_NOT_FOUND } from '../../../shared/api/builds/records.ts'
import type { Platform } from '../../../shared/api/builds/records.ts'
import { extractServiceErrorCode } from '../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { useEqual } from '../../foundation/hooks/hooks.ts'
import type { CardInstallation, DestinationBuild, GameInfo } from '../card-builds.ts'
import { useBuildRecord, useDefaultLaunchArguments } from './build-record.ts'
import { resolveInstallation } from './resolve-installation.ts'

export interface CardSubject extends Pick<CardInstallation, 'gameInfo' | 'track' | 'channel'> {
  token: CardToken
  /** The track's head, or the build on a version's page. */
  destinationId: string | null
  /** Set by pages that load all their builds at once. Otherwise each card loads its own. */
  destination?: DestinationBuild
  platform: Platform | null
}

type Records = CardInstallation['records']

const nameFailure = (error: ExtendedFetchErrors): Records =>
  extractServiceErrorCode(error) === BUILD_NOT_FOUND ? 'deleted' : 'unreachable'

/** The query clears its error when it retries. The card keeps showing the error until there is an answer. */
function useLastFailure(buildId: string | null | undefined, error: ExtendedFetchErrors | null): Records {
  const [last, setLast] = useState<{ buildId: string; failure: Records } | null>(null)
  const known = last && last.buildId === buildId ? last.failure : null
  const failure = error && nameFailure(error)
  if (buildId && failure && failure !== known) setLast({ buildId, failure })
  return failure ?? known ?? 'asked for'
}

function useRecord(
  { namespace, game }: GameInfo,
  buildId: string | null | undefined,
  known: DestinationBuild | null = null,
) {
  const asked = { namespace, gameId: game.id, buildId: buildId ?? '' }
  const { data, isPlaceholderData, error, refetch } = useBuildRecord({
    ...asked,
    enabled: Boolean(buildId) && !known,
  })
  const record = known ?? (buildId && data && !isPlaceholderData ? data : null)
  const answered: Records = record?.isUnread ? 'unreachable' : 'known'
  const failure = useLastFailure(buildId, error)
  const records = record || !buildId ? answered : failure
  return { record, records, refetch }
}

const GRAVEST_FIRST: readonly Records[] = ['deleted', 'unreachable', 'asked for']

const worst = (...records: Records[]): Records =>
  GRAVEST_FIRST.find((one) => records.includes(one)) ?? 'known'

/** Returns what is installed for a card and what is on offer, and a function to reload it from the backend. */
export function useInstallation({ token, destinationId, platform, ...subject }: CardSubject) {
  const { gameInfo } = subject
  const held = useInstalledBuild(token)
  const criteria = token.control?.binding.criteria
  const isHeadHeld = criteria?.buildId === destinationId
  const destination = useRecord(gameInfo, destinationId, subject.destination)
  const other = useRecord(gameInfo, isHeadHeld ? null : criteria?.buildId)
  const toPlay = held?.toPlay.criteria ?? criteria
  const before = useRecord(gameInfo, toPlay?.buildId === criteria?.buildId ? null : toPlay?.buildId)
  const buildInfoId = toPlay?.base.buildInfoId
  const { data: launchArguments } = useDefaultLaunchArguments({
    namespace: gameInfo.namespace,
    buildId: buildInfoId ?? '',
    enabled: Boolean(buildInfoId),
  })
  // The installers' records change constantly while they work, but rarely in a way that the card shows.
  const installation = useEqual(
    resolveInstallation({
      ...subject,
      token,
      platform,
      held,
      record: isHeadHeld ? destination.record : other.record,
      recordBefore: before.record,
      destination: destination.record,
      records: worst(destination.records, other.records),
      defaultLaunchArguments: launchArguments ?? null,
    }),
  )
  const { refetch: refetchDestination } = destination
  const { refetch: refetchOther } = other
  const askAgain = useCallback(() => {
    if (destinationId) void refetchDestination()
    if (criteria && !isHeadHeld) void refetchOther()
  }, [refetchDestination, refetchOther, destinationId, criteria, isHeadHeld])
  return { installation, askAgain }
}
