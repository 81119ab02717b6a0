import clsx from 'clsx'
import { useEffect, useMemo, useRef, useState } from 'react'

import { MOST_CHARACTERS } from '../../foundation/helpers/helpers.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  EmptyState,
  filterLog,
  LogFilter,
  SearchInputNavigator,
  WindowedList,
} from '../../widgets/screen/screen.ts'
import type { LogFilterKind } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'
import { MarkedText } from './search/marked-text.tsx'
import { useSearch } from './search/use-search.ts'
import { WholeTextDialog } from './whole-text-dialog.tsx'

const LINE_HEIGHT = 26

const columns = [(line: string) => line]

export function LogTab({ log }: { log: string }) {
  const { lines, chosen, filter } = useLogFilter(log)
  const search = useSearch(lines, columns)
  const box = useRef<HTMLUListElement>(null)
  const [openLine, setOpenLine] = useState<string | null>(null)
  if (log === '') return <EmptyState title={t('common.noData')} />
  return (
    <>
      <div className={styles.logTools}>
        <LogFilter {...filter} />
        <SearchInputNavigator
          {...search.box}
          className={styles.search}
          placeholder={t('logTab.search.placeholder')}
        />
      </div>
      {/* The key resets the list when the filter changes, because other lines have other heights. */}
      <ul key={chosen.join()} ref={box} className={styles.log} aria-label={t('eventPage.tab.log')}>
        <WindowedList
          ref={search.list}
          box={box}
          rows={lines}
          keyOf={(_, row) => row}
          usualHeight={LINE_HEIGHT}
        >
          {(line, row) => (
            <div className={clsx(styles.line, search.current?.rowIndex === row && styles.isCurrent)}>
              <MarkedText text={line} search={search.text} currentAt={search.currentIn(row)} />
              {line.length > MOST_CHARACTERS && (
                <Button buttonVariant="link" buttonSize="small" onClick={() => setOpenLine(line)}>
                  {t('common.showMore')}
                </Button>
              )}
            </div>
          )}
        </WindowedList>
      </ul>
      {openLine !== null && (
        <WholeTextDialog title={t('eventPage.tab.log')} onClose={() => setOpenLine(null)}>
          {openLine}
        </WholeTextDialog>
      )}
    </>
  )
}

/** Returns all lines, or only the warnings or errors that are selected. */
function useLogFilter(log: string) {
  const all = useMemo(() => log.split('\n'), [log])
  const [chosen, setChosen] = useState<readonly LogFilterKind[]>([])
  const [filtered, setFiltered] = useState({ chosen, lines: all, totalWarning: 0, totalError: 0 })

  useEffect(() => {
    let isWanted = true
    void filterLog(all, chosen).then(({ filteredLogList, ...totals }) => {
      if (isWanted) setFiltered({ ...totals, chosen, lines: chosen.length > 0 ? filteredLogList : all })
    })
    return () => {
      isWanted = false
    }
  }, [all, chosen])

  const { lines, totalWarning, totalError } = filtered
  const toggleFilter = (kind: LogFilterKind) =>
    setChosen(chosen.includes(kind) ? chosen.filter((other) => other !== kind) : [...chosen, kind])
  return {
    lines,
    chosen: filtered.chosen,
    filter: { logFilter: chosen, toggleFilter, totalWarning, totalError },
  }
}
