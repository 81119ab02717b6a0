import { useState } from 'react'

import { useAnswer } from '../../foundation/backend/backend.ts'
import { buildName, formatPrefferedDateFormat } from '../../foundation/dates/dates.ts'
import { usePreferredDateFormat } from '../../foundation/state/state.ts'
import { NotificationSuccessIcon } from '../../icons/app/app-icons.ts'
import { useBuildsTrack } from '../../page-shell/data/tracks.ts'
import type { TrackHistoryEntry } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogHeader,
  EmptyState,
  EndOfList,
  FailedState,
  LoadingState,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { TrackConfirmHeadDialog } from './confirm-head.tsx'
import styles from './track-menu.module.css'

/** Lists the builds that the track has delivered. The member can make one of them the head again. */
export function TrackHistoryDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const { namespace, game } = installation.gameInfo
  const [chosen, setChosen] = useState<TrackHistoryEntry | null>(null)
  const asked = { namespace, gameId: game.id, trackId: track.id }
  const history = useAnswer(useBuildsTrack(), asked)
  const head = history.data?.data[0]
  const readAgain = () => history.fetchData(asked, { keepsData: true, anew: true })

  return (
    <Dialog
      dialogHeader={
        <DialogHeader
          title={t('AppComponent.trackHistoryDialog.title', { trackName: track.name })}
          onClose={onClose}
        />
      }
      dialogBody={
        <DialogBody className={styles.history}>
          <History history={history} asked={asked} onRefresh={() => void readAgain()} onSetHead={setChosen} />
          {chosen && head && (
            <TrackConfirmHeadDialog
              {...props}
              head={head}
              chosen={chosen}
              readHistory={readAgain}
              onClose={() => setChosen(null)}
            />
          )}
        </DialogBody>
      }
    />
  )
}

interface HistoryProps {
  history: ReturnType<typeof useBuildsTrack>
  asked: Parameters<HistoryProps['history']['fetchNext']>[0]
  onRefresh(): void
  onSetHead(entry: TrackHistoryEntry): void
}

function History({ history, asked, onRefresh, onSetHead }: HistoryProps) {
  const { data: page, error, fetchNext } = history
  if (error && !page) return <FailedState error={error.error} label="Track history" onRefresh={onRefresh} />
  if (!page) return <LoadingState message={t('table.loadingData')} />
  if (page.data.length === 0) return <EmptyState title="This track has had no build yet" />
  const hasNext = page.paging.next !== '' && !error
  return (
    <>
      <TrackHistoryTimeline entries={page.data} onSetHead={onSetHead} />
      <EndOfList list={{ rows: page.data, hasNext, fetchNext: () => void fetchNext(asked) }} />
    </>
  )
}

interface TrackHistoryTimelineProps {
  /** Starts with the current head. */
  entries: readonly TrackHistoryEntry[]
  onSetHead(entry: TrackHistoryEntry): void
}

function TrackHistoryTimeline({ entries, onSetHead }: TrackHistoryTimelineProps) {
  const { isUKDateFormat } = usePreferredDateFormat()
  const timeOf = ({ time }: TrackHistoryEntry) =>
    formatPrefferedDateFormat({
      date: time,
      isUKFormat: isUKDateFormat,
      extraFormat: 'HH:mm',
      hasCommaSeparator: true,
    })
  return (
    <ol className={styles.timeline}>
      {entries.map((entry, at) => (
        <li key={`${entry.build_id} ${entry.time}`} className={styles.entry}>
          {at === 0 ? <NotificationSuccessIcon size={16} /> : <i className={styles.hollow} />}
          <TwoLines second={timeOf(entry)} isValue={at > 0}>
            {buildName(entry, isUKDateFormat)}
          </TwoLines>
          {at === 0 ? (
            t('AppComponent.trackHistoryDialog.headOfTrack')
          ) : (
            <Button
              buttonSize={ButtonSize.small}
              buttonVariant={ButtonVariant.secondary}
              onClick={() => onSetHead(entry)}
            >
              {t('AppComponent.trackHistoryDialog.setHeadTrack')}
            </Button>
          )}
        </li>
      ))}
    </ol>
  )
}
