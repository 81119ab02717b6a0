import clsx from 'clsx'
import { useMemo, useRef } from 'react'

import { chooseCallstack, fileNameOf, writeCallstack } from '../../../../shared/api/crash-events/callstack.ts'
import type { CrashCallstack, CrashEvent } from '../../../../shared/api/crash-events/records.ts'
import { CopyIcon } from '../../../icons/core/core-icons.ts'
import type { EventNames } from '../../../page-shell/data/replies/events.ts'
import { AnalyzeCrash } from '../../../page-shell/frame/places.ts'
import { t } from '../../../texts/texts.ts'
import { Button, SearchInputNavigator, useCopy, WindowedList } from '../../../widgets/screen/screen.ts'
import { useCanAnalyze } from '../../use-can-analyze.ts'
import { MarkedText } from '../search/marked-text.tsx'
import { useSearch } from '../search/use-search.ts'
import styles from './callstack.module.css'
import { CrashMessage } from './message.tsx'
import { MissingSymbols } from './missing-symbols.tsx'

const FRAME_HEIGHT = 26
const COPIED_MS = 800

/** Some frames contain neither a function nor a file. */
const isUnknown = (frame: CrashCallstack): boolean => !frame.function && !frame.location

/** The search covers only the text that is shown. */
const columns = [
  (frame: CrashCallstack) => frame.function,
  fileNameOf,
  (frame: CrashCallstack) => (isUnknown(frame) ? '' : String(frame.line_number)),
]

export function CallStackTab({ asked, crash }: { asked: EventNames; crash: CrashEvent }) {
  const { frames, kind } = useMemo(() => chooseCallstack(crash), [crash])
  const search = useSearch(frames, columns)
  const canAnalyze = useCanAnalyze()
  return (
    <>
      <MissingSymbols {...asked} buildId={crash.build_id} />
      {kind && (
        <p className={styles.kind}>
          {t('callstack.dropdown.title')} <b>{kind}</b>
        </p>
      )}
      <div className={styles.tools}>
        <span className={styles.toolsTitle}>{t('callstack.message.title')}</span>
        {canAnalyze && (
          <AnalyzeCrash
            issueId={asked.issueId}
            message={crash.exception_message}
            find={async () => ({ versionId: crash.game_version_id, eventId: crash.event_id })}
          />
        )}
        <SearchInputNavigator
          {...search.box}
          className={styles.search}
          placeholder={t('crashDetailPage.callstack.search.placeholder')}
        />
      </div>
      <CrashMessage>{crash.exception_message}</CrashMessage>
      <div className={styles.tools}>
        <span className={styles.toolsTitle}>{t('callstack.stacktrace.title')}</span>
        <CopyStack frames={frames} />
      </div>
      <Frames frames={frames} search={search} />
    </>
  )
}

function CopyStack({ frames }: { frames: readonly CrashCallstack[] }) {
  const { isCopied, copy } = useCopy(
    useMemo(() => writeCallstack(frames), [frames]),
    { toldForMs: COPIED_MS },
  )
  return (
    <Button
      buttonVariant="text"
      buttonSize="small"
      icon={<CopyIcon size={14} isUseDefaultColor={false} />}
      disabled={isCopied}
      onClick={copy}
    >
      {isCopied ? t('common.copied') : t('common.copy')}
    </Button>
  )
}

interface FramesProps {
  frames: readonly CrashCallstack[]
  search: ReturnType<typeof useSearch>
}

function Frames({ frames, search }: FramesProps) {
  const box = useRef<HTMLUListElement>(null)
  return (
    <ul ref={box} className={styles.frames}>
      <WindowedList
        ref={search.list}
        box={box}
        rows={frames}
        keyOf={(_, row) => row}
        usualHeight={FRAME_HEIGHT}
      >
        {(frame, row) => {
          const [name, file, line] = columns.map((textOf, column) => (
            <MarkedText
              key={column}
              text={textOf(frame)}
              search={search.text}
              currentAt={search.currentIn(row, column)}
            />
          ))
          return (
            <div className={clsx(styles.frame, frame.is_ignored && styles.isIgnored)}>
              <span className={styles.number}>{row}</span>
              {isUnknown(frame) ? (
                <span>Unknown function</span>
              ) : (
                <>
                  <b>{name}</b>
                  <span>
                    {file}:{line}
                  </span>
                </>
              )}
            </div>
          )
        }}
      </WindowedList>
    </ul>
  )
}
