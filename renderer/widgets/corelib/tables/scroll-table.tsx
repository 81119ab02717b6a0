import './table.css'
import clsx from 'clsx'
import { useRef } from 'react'
import type { MouseEvent, ReactNode, RefObject } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { useFromTop } from '../../../foundation/hooks/hooks.ts'
import { EmptyDataIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { EmptyState, LoadingState } from '../../screen/surface-states.tsx'
import { TableRows } from './table-rows.tsx'

export const TableRowSize = Enum('medium', 'large')
export type TableRowSize = NameOf<typeof TableRowSize>

const rowHeights = { medium: 40, large: 56 }

type TableBody = RefObject<HTMLTableSectionElement | null>

interface ScrollTableProps extends NoticeProps {
  tableHead?(): ReactNode
  /** Of a long list of rows, only the visible ones are rendered. */
  tableContent?(body: TableBody): ReactNode
  /** What the rows answer, such as a search. When it changes, the table starts at its top again. */
  question?: unknown
  /** Shown above the table. */
  tableSummary?(): ReactNode
  /** During a reload: the rows stay visible, below a moving line. */
  isFetching?: boolean
  rowSize?: TableRowSize
  /** Lets the whole table scroll sideways instead of fitting it into the width. */
  enableScrollHorizontal?: boolean
  disabled?: boolean
  className?: string
  /** For the `<table>`, despite its name. */
  tableHeadClassName?: string
}

export function ScrollTable(props: ScrollTableProps) {
  const { tableHead, tableContent, tableSummary, isLoading = false, isTableDataExist = true } = props
  const { rowSize = TableRowSize.medium, className } = props
  const box = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLTableSectionElement>(null)
  useFromTop(box, props.question)
  const hasRows = !isLoading && isTableDataExist
  // The ref is only passed on here. The screen reads it later, to scroll and to measure.
  // oxlint-disable-next-line react/refs
  const rows = hasRows && tableContent?.(body)
  return (
    <div className={clsx('scrollTable', props.disabled && 'disabled', className)}>
      {props.isFetching && hasRows && <div className="tableFetching" />}
      {tableSummary?.()}
      <div ref={box} className={clsx('tableScroller', props.enableScrollHorizontal && 'isWide')}>
        <table className={clsx('dataTable', rowSize, props.tableHeadClassName)}>
          <thead>{tableHead?.()}</thead>
          {hasRows && (
            <tbody ref={body} onClick={openRow}>
              <TableRows body={body} box={box} rowHeight={rowHeights[rowSize]}>
                {rows}
              </TableRows>
            </tbody>
          )}
        </table>
        <TableNotice {...props} />
      </div>
    </div>
  )
}

/**
 * What a click on the row triggers: the link with its name (which may come after a number or status), or the button in
 * its `opensRow` cell.
 */
const ROW_OPENER = ':is(td:first-child, td.isBeforeName + td) a, td.opensRow button'

/** The row's own menu counts as a control, including the space between its entries. */
const CONTROLS = 'a, button, input, label, [role], [popover]'

/** A click anywhere on a row triggers its name's link, or the button in its `opensRow` cell. */
function openRow({ target, currentTarget: body }: MouseEvent): void {
  const row = target instanceof Element && target.closest('tr')
  // Clicks in a dialog that the row has opened reach this handler, too. Only controls inside the row are ignored,
  // because the tab panel around a table also has a role.
  if (!row || !body.contains(row) || row.contains(target.closest(CONTROLS))) return
  // The member has selected text to copy it.
  if (getSelection()?.toString()) return
  row.querySelector<HTMLElement>(ROW_OPENER)?.click()
}

interface NoticeProps {
  /** Only for the first load, when there are no rows yet. */
  isLoading?: boolean
  isTableDataExist?: boolean
  errorMessage?: ReactNode
  noDataText?: ReactNode
  noDataButton?: ReactNode
  /** Set it while the onboarding tour highlights this message. */
  isNoDataHighlighted?: boolean
  /** For the area below the table's header. */
  tableBodyClassName?: string
}

/** A message in place of the rows. */
function TableNotice(props: NoticeProps) {
  const content = chooseNotice(props)
  if (!content) return null
  const isLayer = !props.isNoDataHighlighted
  return <div className={clsx('tableNotice', isLayer && 'isLayer', props.tableBodyClassName)}>{content}</div>
}

function chooseNotice(props: NoticeProps): ReactNode {
  if (props.isLoading) return <LoadingState message={t('table.loadingData')} />
  if (props.errorMessage) return props.errorMessage
  if (props.isTableDataExist ?? true) return null
  const className = clsx(props.isNoDataHighlighted && 'highlightElement')
  return <NoData text={props.noDataText} className={className} button={props.noDataButton} />
}

interface NoDataProps {
  text?: ReactNode
  button?: ReactNode
  className?: string
}

export const NoData = ({ text = t('common.noData'), button, className }: NoDataProps) => (
  <EmptyState
    className={className}
    picture={<EmptyDataIcon role="img" aria-label="error" />}
    title={text}
    action={button}
  />
)
