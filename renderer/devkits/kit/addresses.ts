import { DevkitAddressCodec } from '../../../shared/devkits/installer.ts'

/** Says why the main process would refuse an address. Trim it first: blanks are refused as well. */
export function findAddressFault(address: string): string | null {
  const isAddress: boolean = DevkitAddressCodec.is(address)
  return isAddress ? null : `${address} is not an address`
}

/**
 * The order of devkits in a list: 9.1.1.1 stands before 10.0.0.3, and that before 10.0.0.12. Names come after the
 * addresses, by their letters.
 */
export function compareAddresses(one: string, other: string): number {
  const [isOneName, isOtherName] = [isName(one), isName(other)]
  if (isOneName !== isOtherName) return isOneName ? 1 : -1
  return one.localeCompare(other, 'en', { numeric: true })
}

const isName = (address: string): boolean => !/^[\d.]+$/.test(address)
