import type { ReactNode } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { DropdownItem, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { useSymbolBreakpadDownloadUrl, useSymbolDownloadUrl } from '../../page-shell/data/replies/symbols.ts'

/** Browsers take several downloads at once for an attack. */
const PAUSE_MS = 2000
/** So long after a click may a page open something outside of the hub. */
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

/** Downloads every symbol file of a build, which debuggers need to read its crashes. */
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
