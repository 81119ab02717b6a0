import { isKeyOfEnum } from '../../shared/core/enum.ts'
import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { NodePlatforms } from '../../shared/frame/platforms.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'

export const usage = `Builds the hub and opens it on a sample studio.

  npm start -- [options]

  --backend URL     opens it on a real studio instead
  --as NAME         signs in as this member of the sample studio, such as "Ada Brandt"
  --platform NAME   shows the page as on "win32" or "darwin"; cards offer devkits only there

  All other options are passed to the hub.
`

export interface StartOptions {
  backendUrl?: string
  memberName?: string
  /** The system that the page believes to be on. */
  platform?: NodePlatform
  hubArgs: string[]
}

/** Returns a message if an option is invalid. */
export function readStartOptions(args: readonly string[]): Result<string, StartOptions> {
  const hubArgs = [...args]
  const backendUrl = takeOption(hubArgs, '--backend')
  const memberName = takeOption(hubArgs, '--as')
  const platform = takeOption(hubArgs, '--platform')
  if (backendUrl !== undefined && !isWebAddress(backendUrl)) {
    return left(`--backend needs the address of a studio, such as https://studio.example: "${backendUrl}"`)
  }
  if (memberName === '') return left('--as needs the name of a member')
  if (memberName && backendUrl) return left('--as names a member of the sample studio, not of a real one')
  if (platform !== undefined && !isKeyOfEnum(platform, NodePlatforms)) {
    return left(`--platform needs "win32", "darwin" or "linux": "${platform}"`)
  }
  return right({
    hubArgs,
    ...(backendUrl && { backendUrl }),
    ...(memberName && { memberName }),
    ...(platform && { platform }),
  })
}

/**
 * Reads "--name=value" or "--name value" and removes it from the list. Returns an empty text if the value is missing.
 */
function takeOption(args: string[], name: string): string | undefined {
  const at = args.findIndex((arg) => arg === name || arg.startsWith(`${name}=`))
  if (at === -1) return undefined
  const isJoined = args[at] !== name
  const hasValue = isJoined || !(args[at + 1] ?? '-').startsWith('-')
  const [option = '', value = ''] = args.splice(at, isJoined || !hasValue ? 1 : 2)
  return isJoined ? option.slice(name.length + 1) : value
}

function isWebAddress(text: string): boolean {
  return URL.canParse(text) && /^https?:$/.test(new URL(text).protocol)
}
