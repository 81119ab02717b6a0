/*
 * Lists the facts about a hitch as name and value pairs, most of them taken from the list row, so
 * they show before the details load. Only the coordinates need the loaded `hitch`, so they alone
 * have a waiting state. `hasLinks` decides whether the ids lead to other pages: the session to a
 * route of this app, the version and build to the web console.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { generatePath, Link } from 'react-router'

import type { Hitch, HitchListItem } from '../../../shared/api/hitches/records.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { COMMON_FORMAT_TIMESTAMP_AM_PM, formatDate } from '../../foundation/dates/dates.ts'
import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { consolePath } from '../../foundation/vocabulary/web-console-routes.ts'
import { t } from '../../texts/texts.ts'
import { CopyButton, ExternalLink, Text } from '../../widgets/screen/screen.ts'
import { BottleneckBadge, Fps, LevelName, Milliseconds, ShortId } from '../marks.tsx'
import styles from './inspector.module.css'

interface HitchContextProps {
  gameId: string
  row: HitchListItem
  /**
   * Undefined both while loading and after a failure; `isLost` tells the two apart.
   */
  hitch: Hitch | undefined
  /** The details could not be loaded. */
  isLost: boolean
  hasLinks: boolean
}

/**
 * Stands in for a value that is absent, such as a missing bottleneck or build, or coordinates that
 * failed to load.
 */
const UNKNOWN = '—'

/** When and where the hitch happened, and in which build. */
export function HitchContext({ gameId, row, hitch, isLost, hasLinks }: HitchContextProps) {
  const { NIMBREL_BASE_URL: baseUrl } = useAppVars().vars
  const { session_id: sessionId, version_id: versionId, build_id: buildId, bottleneck } = row
  // Stays undefined until the details arrive. Coordinates 1250.5, -3 and 0 become "1250.5, -3.0,
  // 0.0". The origin also gives a non-empty text, so it counts as known.
  const position =
    hitch && [hitch.player_x, hitch.player_y, hitch.player_z].map((value) => value.toFixed(1)).join(', ')
  const version = <ShortId id={versionId} length={12} />
  // A hitch without a build id keeps an empty value here, which makes the last fact fall back to
  // the dash and skip the link.
  const build = buildId && <ShortId id={buildId} length={12} />
  // Console pages live under the base URL from the app's variables, so they need a full address
  // and an external link instead of a router `Link`.
  const inConsole = (path: string, name: ReactNode) => (
    <ExternalLink isExternal to={`${baseUrl}${path}`} className={styles.link}>
      {name}
    </ExternalLink>
  )
  return (
    <dl className={styles.context}>
      <Fact isWide name={t('hitchReporter.inspector.levelMap')}>
        <LevelName name={row.level_name} />
      </Fact>
      <Fact name={t('hitchReporter.inspector.duration')}>
        <Milliseconds value={row.duration_ms} />
      </Fact>
      <Fact name={t('hitchReporter.inspector.minFps')}>
        <Fps value={row.min_fps} />
      </Fact>
      <Fact name={t('hitchReporter.inspector.avgFps')}>
        <Text>{row.avg_fps}</Text>
      </Fact>
      <Fact name={t('hitchReporter.inspector.bottleneck')}>
        {bottleneck ? <BottleneckBadge bottleneck={bottleneck} /> : UNKNOWN}
      </Fact>
      <Fact isWide name={t('hitchReporter.inspector.coordinates')} copies={position}>
        {position ? (
          <span className={styles.code}>{position}</span>
        ) : isLost ? (
          UNKNOWN
        ) : (
          <span className={clsx(styles.line, styles.isComing)} />
        )}
      </Fact>
      <Fact name={t('hitchReporter.inspector.occurredAt')}>
        {formatDate(row.occurred_at, COMMON_FORMAT_TIMESTAMP_AM_PM) || UNKNOWN}
      </Fact>
      <Fact name={t('hitchReporter.inspector.sessionId')} copies={sessionId}>
        {hasLinks ? (
          <Link to={generatePath(hitchPath.session, { gameId, sessionId })} className={styles.link}>
            <ShortId id={sessionId} />
          </Link>
        ) : (
          <ShortId id={sessionId} />
        )}
      </Fact>
      <Fact name={t('hitchReporter.inspector.versionId')} copies={versionId}>
        {hasLinks ? inConsole(generatePath(consolePath.version, { gameId, versionId }), version) : version}
      </Fact>
      <Fact name={t('hitchReporter.inspector.buildId')} copies={buildId}>
        {build && hasLinks
          ? inConsole(generatePath(consolePath.sessionsOfBuild, { gameId, versionId, buildId }), build)
          : build || UNKNOWN}
      </Fact>
    </dl>
  )
}

/**
 * `copies` is separate from `children` because the visible value may be shortened or wrapped in a
 * link, while the button copies the full text.
 */
interface FactProps {
  name: string
  /** If set, a button copies this text. */
  copies?: string | null | undefined
  /** Uses the whole width. */
  isWide?: boolean
  children: ReactNode
}

/**
 * An empty, null or undefined `copies` leaves out the button, so the coordinates can't be copied
 * until they have loaded.
 */
const Fact = ({ name, copies, isWide = false, children }: FactProps) => (
  <div className={clsx(isWide && styles.isWide)}>
    <dt>{name}</dt>
    <dd>
      {children}
      {copies && (
        <CopyButton
          text={copies}
          size={14}
          className={styles.copy}
          toldForMs={2000}
          title={t('hitchReporter.inspector.copyToClipboard')}
          copiedTitle={t('hitchReporter.inspector.copied')}
        />
      )}
    </dd>
  </div>
)
