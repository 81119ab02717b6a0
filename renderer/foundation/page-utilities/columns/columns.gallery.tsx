/*
 * Renders a sample table in which each header cell calls the resize hook with its title as the id.
 * A dragged width is therefore stored under that title and read back when the cell mounts again.
 * The body rows are fixed text.
 */
import { DATA_ORIGIN_WIDTH_ATTR } from './table-layout.ts'
import { useTableResizableColumn } from './use-table-resizable-column.ts'

const columns = ['Issue', 'Affected users', 'Last seen']

function Header({ id, title }: { id: string; title: string }) {
  const { state, columnContainerRef, columnRef, handleMouseDown, resetWidth } = useTableResizableColumn({
    id,
  })
  // A stored width of 0 falls back to 20%. The same test sets the `resized-th` class, by which the
  // table layout tells resized columns from the others, so width and class must change together.
  // The 20% in the attribute is what the layout writes back into the cell's style.
  const width = state.width > 0 ? state.width : '20%'
  return (
    <th
      ref={columnContainerRef}
      className={state.width > 0 ? 'resized-th' : undefined}
      style={{ width, maxWidth: width, padding: '0 10px', whiteSpace: 'nowrap' }}
      {...{ [DATA_ORIGIN_WIDTH_ATTR]: '20%' }}
    >
      <div ref={columnRef} style={{ display: 'inline-block' }}>
        {title}
      </div>
      <button onMouseDown={handleMouseDown} onDoubleClick={() => resetWidth(id)} style={{ float: 'right' }}>
        |
      </button>
    </th>
  )
}

/** Columns that keep the width to which the member drags them. */
export default function ColumnsGallery() {
  // With a fixed layout the header cells decide the column widths, whatever the body cells
  // contain.
  return (
    <table style={{ tableLayout: 'fixed', width: '100%' }}>
      <thead>
        <tr>
          {columns.map((title) => (
            <Header key={title} id={title} title={title} />
          ))}
        </tr>
      </thead>
      <tbody>
        {['Null pointer', 'Out of memory'].map((issue) => (
          <tr key={issue}>
            <td>{issue}</td>
            <td>12</td>
            <td>4 Jan 2027</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
