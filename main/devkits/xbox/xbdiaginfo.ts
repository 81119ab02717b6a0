/** xbDiagInfo reports which type of console a devkit is. */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import { XBDiagInfoUnknownError, XBDiagInfoUnreachable } from '../../../shared/devkits/xbox/errors.ts'
import { askTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { gameDkBinPath } from './game-dk.ts'
import { readLines, readValues } from './key-values.ts'

export function parseDiagInfo(output: string) {
  if (output.includes('The specified network name is no longer available.')) {
    return left(XBDiagInfoUnreachable.make(null))
  }
  const values = readValues(readLines(output), ['OSVersion', 'FriendlyRecoveryEdition', 'ConsoleType'])
  if (!values || values.includes('')) return left(XBDiagInfoUnknownError.make(null))
  const [osVersion, friendlyRecoveryEdition, consoleType] = values
  return right({ osVersion, friendlyRecoveryEdition, consoleType })
}

export const makeXBDiagInfo = (gamedkDir: string, options: ToolOptions) => ({
  async index({ deviceAddress }: { deviceAddress: string }) {
    const end = await askTool(gameDkBinPath(gamedkDir, 'xbDiagInfo.exe'), ['/X', deviceAddress], options)
    return isLeft(end) ? left(XBDiagInfoUnknownError.make(end.left)) : parseDiagInfo(end.right.stdout)
  },
})
