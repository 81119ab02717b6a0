/** The first parts of an id. They are enough to tell unnamed builds apart. */
export const sliceUUID = (id: string, parts = 2): string => id.split('-').slice(0, parts).join('-')

export const spaceToDash = (text: string): string => text.replaceAll(' ', '-')

export const toSnakeCase = (text: string): string =>
  text
    .split(/(?=[A-Z])/)
    .join('_')
    .toLowerCase()

export const trimWhitespace = (text: string | null | undefined): string => (text ?? '').replaceAll(/\s/g, '')

export const capitalizeFirstLetter = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)

export function mapToRecord<T>(map: ReadonlyMap<string, T>): Record<string, T>
export function mapToRecord<T>(map: ReadonlyMap<string, T> | undefined): Record<string, T> | undefined
export function mapToRecord<T>(map: ReadonlyMap<string, T> | undefined) {
  return map && Object.fromEntries(map)
}
