/** Names and values as the tool's arguments, in the written order. */
export const flags = (values: Record<string, string>): string[] => Object.entries(values).flat()

/** The same, without those that have no value. */
export const optionalFlags = (values: Record<string, string | null | undefined>): string[] =>
  Object.entries(values).flatMap(([name, value]) => (value ? [name, value] : []))
