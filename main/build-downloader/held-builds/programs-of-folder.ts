import path from 'node:path'

import { isLeft } from '../../../shared/core/result.ts'
import type { Machine } from '../../frame/hub.ts'
import { readVariable } from '../../frame/read-variable.ts'
import type { runToEnd } from '../../processes/run.ts'

const FOLDER_VARIABLE = 'HUB_SEARCHED_FOLDER'

/** The script gets the folder in an environment variable, so that no part of its name can run as script. */
const SCRIPT = `
[Console]::OutputEncoding = [Text.Encoding]::UTF8
$folder = $env:${FOLDER_VARIABLE}
Get-Process | Where-Object {
  $_.Modules | Where-Object { $_.FileName -and $_.FileName.StartsWith($folder, 'OrdinalIgnoreCase') }
} | ForEach-Object { $_.ProcessName } | Sort-Object -Unique`

/**
 * The names of programs that run from a folder, or have loaded code from there. Empty outside Windows, because other
 * systems can remove files that are in use.
 */
export async function findProgramsOf(
  folder: string,
  { env, platform }: Pick<Machine, 'env' | 'platform'>,
  run: typeof runToEnd,
): Promise<string[]> {
  if (platform !== 'win32') return []
  const systemFolder = readVariable(env, 'SystemRoot') ?? 'C:\\Windows'
  const powerShell = path.win32.join(systemFolder, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe')
  const ended = await run(powerShell, ['-NoProfile', '-NonInteractive', '-Command', SCRIPT], {
    env: { ...env, [FOLDER_VARIABLE]: path.win32.join(folder, path.win32.sep) },
  })
  if (isLeft(ended)) return []
  const names = ended.right.output.split('\n').map((name) => name.trim())
  return names.filter((name) => name !== '')
}
