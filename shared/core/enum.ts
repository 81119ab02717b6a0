/** Creates a frozen object whose keys equal their values: `Enum('asc', 'desc').asc === 'asc'`. */
export function Enum<const Name extends string>(...names: Name[]): { readonly [N in Name]: N } {
  return Object.freeze(Object.fromEntries(names.map((name) => [name, name]))) as { readonly [N in Name]: N }
}

export type NameOf<E> = E[keyof E]

export function ExtendEnum<Base extends Record<string, string>, const Name extends string>(
  base: Base,
  ...names: Name[]
): Base & { readonly [N in Name]: N } {
  return { ...base, ...Enum(...names) }
}

export function isKeyOfEnum<E extends Readonly<Record<string, string>>>(
  value: unknown,
  names: E,
): value is NameOf<E> {
  return Object.values(names).some((name) => name === value)
}
