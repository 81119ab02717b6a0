/** Reads lines such as "HOST: harbor@10.20.0.51", which xbconnect and xbDiagInfo print. */

export const readLines = (output: string): string[] => output.split('\n').filter((line) => line.trim() !== '')

/**
 * Returns the values in the order of the keys, or null if one is missing. If a key occurs twice, its first line
 * counts.
 */
export function readValues<const Keys extends readonly string[]>(
  lines: readonly string[],
  keys: Keys,
): { [At in keyof Keys]: string } | null {
  const pairs = lines.map((line) => line.trim().split(':')).filter(([key, value]) => key && value)
  const values = keys.map((wanted) => pairs.find(([key]) => key!.trim() === wanted)?.[1]!.trim())
  return values.includes(undefined) ? null : (values as { [At in keyof Keys]: string })
}
