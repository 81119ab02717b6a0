import path from 'node:path'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { isInside } from '../../files/inside.ts'

/** The path rules of a system, whatever system this runs on. */
export const pathRulesOf = (platform: NodePlatform): path.PlatformPath =>
  platform === 'win32' ? path.win32 : path.posix

/** True when one folder lies inside the other, or when both are written alike. */
export function areNested(first: string, second: string, platform: NodePlatform): boolean {
  const rules = pathRulesOf(platform)
  return first === second || isInside(first, second, rules) || isInside(second, first, rules)
}
