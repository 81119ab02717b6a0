import type { Device } from '../../../shared/api/devices/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { findAddressFault } from '../kit/addresses.ts'
import type { PollAnswer } from '../kit/poll.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'

/**
 * Adds registered devices to the tools of this machine. Skips invalid addresses, since members can register any text.
 */
export async function addMissing(
  { list = [], add }: Pick<ConsoleDevkits, 'list' | 'add'>,
  devices: readonly Pick<Device, 'ip_address'>[],
): Promise<PollAnswer<unknown>> {
  const missing = devices
    .map(({ ip_address }) => ip_address.trim())
    .filter((address) => !findAddressFault(address) && !list.some((devkit) => devkit.address === address))
  if (missing.length === 0) return right(null)
  const together = await add(missing)
  if (!isLeft(together) || missing.length === 1) return together
  // A single unreachable devkit fails the whole call, so the devkits are then added one by one.
  let outcome: PollAnswer<unknown> = right(null)
  for (const address of missing) {
    const added = await add([address])
    if (isLeft(added)) outcome = added
  }
  return outcome
}
