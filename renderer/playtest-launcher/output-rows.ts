/** One line of a program's output. The lists of rows only grow and are never copied, because games may print a lot. */
export interface OutputRow {
  text: string
  /** "command" for a line of the script, "abnormal" for the output of a program that has failed. */
  look?: 'command' | 'abnormal' | undefined
}

/** Each piece starts a new row. */
export function appendOutput(rows: OutputRow[], piece: string, look?: OutputRow['look']): void {
  const lines = piece.split(/\r?\n/)
  if (lines.at(-1) === '') lines.pop()
  for (const text of lines) rows.push({ text, look })
}
