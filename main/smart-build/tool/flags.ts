/** Turns names and values into arguments for the tool, in the given order. */
export const flags = (values: Record<string, string>): string[] => Object.entries(values).flat()

/** The same, but skips empty values. */
export const optionalFlags = (values: Record<string, string | null | undefined>): string[] =>
  Object.entries(values).flatMap(([name, value]) => (value ? [name, value] : []))
