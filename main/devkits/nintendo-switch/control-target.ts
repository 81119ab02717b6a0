/** The operations of the vendor's "ControlTarget", which manages the devkits in the member's network. */
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, mapLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { SwitchConnectionStatus } from '../../../shared/devkits/nintendo-switch/records.ts'
import type { NintendoSwitchDevkit } from '../../../shared/devkits/nintendo-switch/records.ts'
import type { Failure } from '../tools/failure.ts'
import { runCommand } from '../tools/run-command.ts'
import type { UntilStop } from '../tools/until-stop.ts'
import { readDevkits } from './devkit-table.ts'

export const controlTargetPath = (sdkRoot: string): string =>
  path.join(sdkRoot, 'Tools', 'CommandLineTools', 'ControlTarget.exe')

type Answer<T> = Promise<Result<Failure, T>>

export function makeControlTarget(tool: string, clock: Clock, until: UntilStop) {
  const options = { cwd: path.dirname(tool), clock, until }
  const run = (...args: string[]) => runCommand(tool, args, { ...options, isCommand: true })
  const ask = (...args: string[]) => runCommand(tool, args, options)

  async function list(command: string): Answer<NintendoSwitchDevkit[]> {
    const output = await ask(command, '--csv')
    return isLeft(output) ? output : readDevkits(output.right)
  }

  return {
    async discoverDevkitTarget(): Answer<NintendoSwitchDevkit[]> {
      const found = await list('detect-target')
      // Runs in the background. It fails if the devkit is registered already, which does not matter.
      if (!isLeft(found)) for (const { ipAddress } of found.right) void run('register', '-t', ipAddress)
      return found
    },
    getListDevkitTarget: () => list('list-target'),
    async getDefaultDevkit(): Answer<NintendoSwitchDevkit | null> {
      const output = await ask('get-default', '--csv')
      if (isLeft(output)) return output
      if (output.right.includes('no default target')) return right(null)
      return mapRight(readDevkits(output.right), ([devkit]) => devkit ?? null)
    },
    setDefaultDevkit: (address: string) => run('set-default', '-t', address),
    async getConnectionStatus(address: string): Answer<keyof typeof SwitchConnectionStatus> {
      const output = await ask('check-alive', '-t', address)
      return mapRight(output, (text) =>
        text.includes('AliveTarget') ? SwitchConnectionStatus.ONLINE : SwitchConnectionStatus.OFFLINE,
      )
    },
    registerDevkit: (address: string) => run('register', '-t', address),
    removeDevkit: (address: string) => run('unregister', '-t', address),
    async connectDevkit({ ipAddress, isForce }: { ipAddress: string; isForce: boolean }): Answer<string> {
      const force = isForce ? ['--force'] : []
      const connected = await run('connect', '-t', ipAddress, '--timeout', '5', '-v', ...force)
      // The page looks in this text for the member who uses the devkit.
      return mapLeft(connected, ({ output, message }) => ({ message: `${output}\r\n${message}` }))
    },
    disconnectDevkit: (address: string) => run('disconnect', '-t', address),
    async getFirmwareVersion(address: string): Answer<string> {
      const output = await ask('firmware-version', '-t', address)
      return mapRight(output, (text) => {
        const [firstLine = ''] = text.trim().split(/\r?\n/)
        return firstLine.replace('NintendoSDK Firmware for ', '')
      })
    },
  }
}
