import type { ReactNode } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { DropdownItem, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { useSymbolBreakpadDownloadUrl, useSymbolDownloadUrl } from '../../page-shell/data/replies/symbols.ts'

/** Browsers block several downloads that start at the same time. */
const PAUSE_MS = 2000
/** A page may open external addresses only for a short time after a click. */
const LONGEST_MS = 4000

function openOneByOne(urls: readonly string[]): void {
  const pauseMs = Math.min(PAUSE_MS, LONGEST_MS / urls.length)
  for (const [at, url] of urls.entries()) {
    systemClock.after(at * pauseMs, () => openOutside(url))
  }
}

interface DownloadSymbolButtonProps {
  namespace: string
  gameId: string
  gameVersionId: string
  buildId: string
  label: ReactNode
  clickData?: string
}

/** Downloads all symbol files of a build. Debuggers need them to read its crashes. */
export function DownloadSymbolButton({ label, clickData, ...build }: DownloadSymbolButtonProps) {
  const lists = [useAnswer(useSymbolBreakpadDownloadUrl(), build), useAnswer(useSymbolDownloadUrl(), build)]
  const urls = lists.flatMap(({ data }) => data?.URLs ?? [])
  const isFetching = lists.some((list) => list.isFetching)
  return (
    <DropdownItem
      disabled={isFetching || urls.length === 0}
      onClick={() => openOneByOne(urls)}
      {...(clickData && { clickData })}
    >
      {isFetching && <ThreeDotsLoading loadingSize="sm" />}
      {label}
    </DropdownItem>
  )
}
