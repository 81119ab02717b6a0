import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'

export interface CommandLine {
  program: string
  args: readonly string[]
  /** True when the arguments are already quoted for the command shell and must not be quoted again. */
  isVerbatim: boolean
}

/**
 * Windows runs batch files only through its command shell, and their arguments may come from other members. So each
 * argument is quoted until the shell finds nothing special in it. Fails with null when no quoting can achieve that.
 */
export function makeCommandLine(
  program: string,
  args: readonly string[],
  platform: NodePlatform,
): Result<null, CommandLine> {
  const isBatchFile = platform === 'win32' && /\.(bat|cmd)$/i.test(program)
  if (!isBatchFile) return right({ program, args, isVerbatim: false })
  if ([program, ...args].some((word) => /["%\r\n\0]/.test(word))) return left(null)
  // With "/s" the shell strips the outer quotes and keeps the inner ones.
  const line = [`"${program}"`, ...args.map(quoteForShell)].join(' ')
  const shell = process.env['ComSpec'] ?? 'cmd.exe'
  return right({ program: shell, args: ['/d', '/s', '/c', `"${line}"`], isVerbatim: true })
}

/**
 * Batch files see the quotes and may compare an argument with a literal, so plain words get none. Backslashes at the
 * end are doubled: programs that the batch file calls would take a single one as escaping the closing quote.
 */
const quoteForShell = (word: string): string =>
  /^[\w+\-./:\\]*[\w+\-./:]$/.test(word) ? word : `"${word.replace(/\\+$/, '$&$&')}"`
