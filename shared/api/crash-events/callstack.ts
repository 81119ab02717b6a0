import { trimWhitespace } from '../../text/strings.ts'
import { EngineName } from '../games/records.ts'
import type { CrashCallstack, CrashEvent } from './records.ts'

/** Accepts Windows paths and POSIX paths. */
export const fileNameOf = ({ location }: Pick<CrashCallstack, 'location'>): string =>
  location.split(/[\\/]/).at(-1)!

function writeFrame(frame: CrashCallstack): string {
  const file = fileNameOf(frame)
  const separator = frame.function && file && ' '
  return `${frame.function}${separator}${file}:${frame.line_number}\n`
}

/** Formats the callstack for copying, one frame per line. */
export const writeCallstack = (frames: readonly CrashCallstack[]): string => frames.map(writeFrame).join('')

type CrashStacks = Pick<
  CrashEvent,
  'engine_name' | 'callstacks' | 'unity_csharp_callstacks' | 'unity_java_callstacks'
>

/**
 * Returns the most useful callstack. Only Unity games have C# and Java stacks beside the native one, so only their
 * stacks have a `kind`.
 */
export function chooseCallstack(event: CrashStacks): { frames: CrashCallstack[]; kind?: string } {
  const { callstacks: native, unity_csharp_callstacks: csharp, unity_java_callstacks: java } = event
  if (trimWhitespace(event.engine_name).toLowerCase() !== EngineName.unity) return { frames: native }
  if (native.length > 0) return { frames: native, kind: 'Native' }
  return csharp?.length ? { frames: csharp, kind: 'Unity C#' } : { frames: java ?? [], kind: 'Java' }
}
