/** What programs have written, line by line. A list only grows, and is never copied: games can be talkative. */
export interface OutputRow {
  text: string
  /** A line of the script, or what a program said that failed. */
  look?: 'command' | 'abnormal' | undefined
}

/** Each piece begins a row of its own. */
export function appendOutput(rows: OutputRow[], piece: string, look?: OutputRow['look']): void {
  const lines = piece.split(/\r?\n/)
  if (lines.at(-1) === '') lines.pop()
  for (const text of lines) rows.push({ text, look })
}
