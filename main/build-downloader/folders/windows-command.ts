/** Chooses a tool that lists the disks. Windows has had two of them, and a machine may have only one. */
import { existsSync } from 'node:fs'
import path from 'node:path'

import { readVariable } from '../../frame/read-variable.ts'
import { diskSpaceLog } from './log.ts'
import type { Command, RunTool } from './run-tool.ts'

export interface WindowsMachine {
  /** The system's release, such as "10.0.22631". */
  release: string
  env: Record<string, string | undefined>
  runTool: RunTool
  exists?: (file: string) => boolean
}

export interface ChosenCommand {
  command: Command
  /** What the command printed in its test run, or null. */
  output: string | null
}

const WMI_QUERY = 'Get-CimInstance -ClassName Win32_LogicalDisk | Select-Object Caption, FreeSpace, Size'
const WMIC_ARGUMENTS = ['logicaldisk', 'get', 'size,freespace,caption']
/** The last release whose PowerShell does not support the query. */
const LAST_RELEASE_WITHOUT_WMI = 6

async function isOnPath(program: string, step: string, { runTool }: WindowsMachine): Promise<boolean> {
  try {
    await runTool(['where', program])
    return true
  } catch (error) {
    diskSpaceLog.debug(step, { error })
    return false
  }
}

function findInSystemFolder(parts: string[], step: string, machine: WindowsMachine): string | null {
  const windows = readVariable(machine.env, 'WINDIR')
  if (!windows) return null
  const file = path.win32.join(windows, 'System32', ...parts)
  if ((machine.exists ?? existsSync)(file)) return file
  diskSpaceLog.debug(step, { error: `${file} is missing` })
  return null
}

async function tryPowerShell(machine: WindowsMachine): Promise<ChosenCommand | null> {
  if (Number.parseInt(machine.release, 10) <= LAST_RELEASE_WITHOUT_WMI) return null
  const powerShell = await isOnPath('powershell', 'hasPowerShell', machine)
  const powerShellFile = findInSystemFolder(
    ['WindowsPowerShell', 'v1.0', 'powershell.exe'],
    'hasPowerShellFile',
    machine,
  )
  const program = powerShell ? 'powershell' : powerShellFile
  const command = program ? [program, WMI_QUERY] : null
  const output = command && (await tryOut(command, machine))
  diskSpaceLog.debug('hasPowerShellWMI', { powerShell, powerShellFile, hasWMI: output !== null })
  return command && output !== null ? { command, output } : null
}

async function tryOut(command: Command, { runTool }: WindowsMachine): Promise<string | null> {
  try {
    return await runTool(command)
  } catch (error) {
    diskSpaceLog.debug('hasWMI', { error })
    return null
  }
}

async function findWmic(machine: WindowsMachine): Promise<string> {
  if (await isOnPath('wmic', 'hasWmic', machine)) return 'wmic'
  return findInSystemFolder(['wbem', 'WMIC.exe'], 'hasWmicFile', machine) ?? ''
}

/** If the machine has neither tool, the command has no program, and running it fails. */
export async function chooseWindowsCommand(machine: WindowsMachine): Promise<ChosenCommand> {
  const [powerShell, wmic] = await Promise.all([tryPowerShell(machine), findWmic(machine)])
  return powerShell ?? { command: [wmic, ...WMIC_ARGUMENTS], output: null }
}
