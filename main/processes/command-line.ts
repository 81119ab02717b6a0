import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'

export interface CommandLine {
  program: string
  args: readonly string[]
  /** Quoted already, for the command shell: nothing may be quoted again. */
  isVerbatim: boolean
}

/**
 * Windows runs batch files in its command shell only. What they are called with may come from other members, so each
 * argument is one word there that means nothing to the shell. Fails with null where no quotes can achieve that.
 */
export function makeCommandLine(
  program: string,
  args: readonly string[],
  platform: NodePlatform,
): Result<null, CommandLine> {
  const isBatchFile = platform === 'win32' && /\.(bat|cmd)$/i.test(program)
  if (!isBatchFile) return right({ program, args, isVerbatim: false })
  if ([program, ...args].some((word) => /["%\r\n\0]/.test(word))) return left(null)
  // With "/s" the shell takes off the outer quotes and leaves the inner ones.
  const line = [`"${program}"`, ...args.map(quoteForShell)].join(' ')
  const shell = process.env['ComSpec'] ?? 'cmd.exe'
  return right({ program: shell, args: ['/d', '/s', '/c', `"${line}"`], isVerbatim: true })
}

/**
 * Batch files see the quotes and may compare an argument with a word of theirs, so plain words get none. Programs
 * that are handed the arguments on take a backslash before the last quote for a part of it, unless there are two.
 */
const quoteForShell = (word: string): string =>
  /^[\w+\-./:\\]*[\w+\-./:]$/.test(word) ? word : `"${word.replace(/\\+$/, '$&$&')}"`
