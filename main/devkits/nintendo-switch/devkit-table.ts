import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { NintendoSwitchDevkit } from '../../../shared/devkits/nintendo-switch/records.ts'
import type { Failure } from '../tools/failure.ts'

/** Names may contain commas, but no quotes. */
const readCells = (line: string): string[] => line.split('","').map((cell) => cell.replaceAll('"', ''))

/** Reads the tool's table of devkits, in which every cell is in double quotes. */
export function readDevkits(output: string): Result<Failure, NintendoSwitchDevkit[]> {
  const [, ...lines] = output.trim().split(/\r?\n/)
  const devkits: NintendoSwitchDevkit[] = []
  for (const line of lines) {
    const [name, hardware, connection, serialNumber, ipAddress, status] = readCells(line)
    if (status === undefined) return left({ message: `The tool has printed an incomplete line: ${line}` })
    const isConnected = status.toLowerCase() === 'connected'
    devkits.push({
      name,
      hardware,
      connection,
      serialNumber,
      ipAddress,
      status,
      isConnected,
    } as NintendoSwitchDevkit)
  }
  return right(devkits)
}
