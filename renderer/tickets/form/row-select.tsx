/*
 * Lets a form select whole records instead of options. The caller describes how a record looks;
 * `optionsOf` turns records into options, and the change handlers take the records out again.
 */
import type { ComponentProps, ReactNode } from 'react'

import { SelectInput } from '../../widgets/screen/screen.ts'

interface Described {
  label: ReactNode
  value: string
}

/**
 * The record travels inside its option, so no search by value is needed after a choice.
 */
type Option<Row> = Described & { row: Row }

/**
 * The omitted props are set by the two components below; the rest go through to the select.
 */
interface RowSelectProps<Row> extends Omit<
  ComponentProps<typeof SelectInput<Option<Row>>>,
  'options' | 'value' | 'onChange' | 'isMultiSelect'
> {
  rows: readonly Row[] | undefined
  /** The label of the option, and a value that is unique among all options. */
  describe(row: NoInfer<Row>): Described
}

/**
 * Undefined rows give an empty list. The comma in `<Row,>` keeps the type parameter from being
 * read as JSX.
 */
const optionsOf = <Row,>({ rows = [], describe }: Pick<RowSelectProps<Row>, 'rows' | 'describe'>) =>
  rows.map((row) => ({ ...describe(row), row }))

/** Selects one record. */
export function RowSelect<Row>(
  props: RowSelectProps<Row> & { chosen: Row | null; onChoose(row: Row | null): void },
) {
  // The chosen record is described anew, so its option is not the same object as the one in the
  // list. A cleared selection is reported as null.
  const { rows, describe, chosen, onChoose, ...select } = props
  return (
    <SelectInput<Option<Row>>
      {...select}
      options={optionsOf({ rows, describe })}
      value={chosen && { ...describe(chosen), row: chosen }}
      onChange={(option) => onChoose((option as Option<Row> | null)?.row ?? null)}
    />
  )
}

/** Selects several records. */
export function RowsSelect<Row>(
  props: RowSelectProps<Row> & { chosen: readonly Row[]; onChoose(rows: readonly Row[]): void },
) {
  // The chosen records become options in their own order, even if `rows` is still undefined.
  const { rows, describe, chosen, onChoose, ...select } = props
  return (
    <SelectInput<Option<Row>>
      {...select}
      isMultiSelect
      options={optionsOf({ rows, describe })}
      value={optionsOf({ rows: chosen, describe })}
      onChange={(options) => onChoose((options as readonly Option<Row>[]).map(({ row }) => row))}
    />
  )
}
