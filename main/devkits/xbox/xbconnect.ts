/** The operations of xbconnect, which connects to devkits and knows the default devkit of this machine. */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import {
  XBConnectDefaultUnknownError,
  XBConnectDefaultUnreachable,
  XBConnectGetDefaultUnknownError,
  XBConnectQueryUnknownError,
  XBConnectQueryUnreachable,
  XBConnectSetDefaultUnknownError,
} from '../../../shared/devkits/xbox/errors.ts'
import type { XBConnectInfo } from '../../../shared/devkits/xbox/records.ts'
import { askTool, tellTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { gameDkBinPath } from './game-dk.ts'
import { readLines, readValues } from './key-values.ts'

const hasLineWith = (lines: readonly string[], ...words: string[]): boolean =>
  lines.some((line) => words.every((word) => line.includes(word)))

/** Null if the output names no devkit. */
function readInfo(lines: readonly string[]): XBConnectInfo | 'unreachable' | null {
  const values = readValues(lines, ['HOST', 'SYSTEM', 'TITLE'])
  if (!values) return null
  const [host, system, title] = values
  return values.includes('Unreachable.') ? 'unreachable' : { host, system, title }
}

export function parseDefaultConnection(output: string) {
  const lines = readLines(output)
  const isUnreachable =
    hasLineWith(lines, 'Failed to connect to the specified devkit.') ||
    hasLineWith(lines, 'No connection could be made to the target console.')
  const info = isUnreachable ? 'unreachable' : readInfo(lines)
  if (info === null) return left(XBConnectDefaultUnknownError.make(null))
  return right(info === 'unreachable' ? XBConnectDefaultUnreachable.make(null) : info)
}

export function parseConnection(output: string) {
  const lines = readLines(output)
  const isGone = hasLineWith(lines, 'The specified network name is no longer available.')
  const info = isGone ? 'unreachable' : readInfo(lines)
  if (info === null) return left(XBConnectQueryUnknownError.make(null))
  return info === 'unreachable' ? left(XBConnectQueryUnreachable.make(null)) : right(info)
}

export function makeXBConnect(gamedkDir: string, options: ToolOptions) {
  const tool = gameDkBinPath(gamedkDir, 'xbconnect.exe')
  return {
    async getCurrentDefault() {
      const end = await askTool(tool, ['/B', '/N'], options)
      if (isLeft(end)) return left(XBConnectGetDefaultUnknownError.make(end.left))
      return right(end.right.exitCode === 0 ? end.right.stdout.trim() : null)
    },
    async setDefault({ address }: { address: string }) {
      const end = await tellTool(tool, ['/N', address], options)
      if (isLeft(end) || end.right.exitCode !== 0) return left(XBConnectSetDefaultUnknownError.make(null))
      return right(hasLineWith(readLines(end.right.stdout), 'Default console set to', address))
    },
    async connectDefault() {
      const end = await askTool(tool, [], options)
      if (isLeft(end)) return left(XBConnectDefaultUnknownError.make(end.left))
      const { exitCode, stdout } = end.right
      return exitCode === 0 ? parseDefaultConnection(stdout) : right(XBConnectDefaultUnreachable.make(null))
    },
    async query({ address }: { address: string }) {
      const end = await askTool(tool, ['/Q', address], options)
      return isLeft(end) ? left(XBConnectQueryUnknownError.make(end.left)) : parseConnection(end.right.stdout)
    },
  }
}
