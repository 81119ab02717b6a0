import { DevkitAddressCodec } from '../../../shared/devkits/installer.ts'

/**
 * Returns why the main process would reject an address, or null. Trim the address first, since blanks are rejected as
 * well.
 */
export function findAddressFault(address: string): string | null {
  const isAddress: boolean = DevkitAddressCodec.is(address)
  return isAddress ? null : `${address} is not an address`
}

/**
 * Sorts devkits by the numbers in their addresses: 9.1.1.1, 10.0.0.3, 10.0.0.12. Names follow in alphabetical order.
 */
export function compareAddresses(one: string, other: string): number {
  const [isOneName, isOtherName] = [isName(one), isName(other)]
  if (isOneName !== isOtherName) return isOneName ? 1 : -1
  return one.localeCompare(other, 'en', { numeric: true })
}

const isName = (address: string): boolean => !/^[\d.]+$/.test(address)
