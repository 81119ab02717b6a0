import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { IosDevice } from '../../../shared/devkits/ios/records.ts'
import type { getIosCLIPath } from '../../frame/tool-paths.ts'
import { runCommand } from '../tools/run-command.ts'
import type { CommandFailure } from '../tools/run-command.ts'
import type { ToolOptions } from '../tools/run-tool.ts'

export type IosTools = ReturnType<typeof getIosCLIPath>

/** Each line holds the id of a device, sometimes followed by how it is connected. */
const readIds = (output: string): string[] =>
  output
    .trim()
    .split(/\r?\n/)
    .map((line) => line.split(' ')[0]!)
    .filter((id) => id !== '')

export async function getListDevkitTarget(
  tools: Pick<IosTools, 'ideviceId' | 'ideviceName'>,
  options: Pick<ToolOptions, 'clock' | 'until'>,
): Promise<Result<CommandFailure, IosDevice[]>> {
  const ids = await runCommand(tools.ideviceId, [], options)
  if (isLeft(ids)) return ids
  const devices: IosDevice[] = []
  for (const deviceId of readIds(ids.right)) {
    const name = await runCommand(tools.ideviceName, ['-u', deviceId], options)
    if (isLeft(name)) return name
    devices.push({ deviceId, name: name.right })
  }
  return right(devices)
}
