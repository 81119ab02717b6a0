import type { Device } from '../../../shared/api/devices/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { findAddressFault } from '../kit/addresses.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'

/** Makes registered devices known to the tools of this machine. What they don't take, an install will tell. */
export async function addMissing(
  { list = [], add }: Pick<ConsoleDevkits, 'list' | 'add'>,
  devices: readonly Device[],
): Promise<void> {
  const missing = devices
    .map(({ ip_address }) => ip_address.trim())
    .filter((address) => !findAddressFault(address) && !list.some((devkit) => devkit.address === address))
  if (missing.length === 0 || !isLeft(await add(missing)) || missing.length === 1) return
  // One that is out of reach must not keep the others away.
  for (const address of missing) await add([address])
}
