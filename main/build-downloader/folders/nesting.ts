import path from 'node:path'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { isInside } from '../../files/inside.ts'

/** The path rules of a system, even if the hub runs on another one. */
export const pathRulesOf = (platform: NodePlatform): path.PlatformPath =>
  platform === 'win32' ? path.win32 : path.posix

/** True for the folder itself, too. */
export function isWithin(folder: string, target: string, platform: NodePlatform): boolean {
  const rules = pathRulesOf(platform)
  return rules.relative(folder, target) === '' || isInside(folder, target, rules)
}

export const areNested = (first: string, second: string, platform: NodePlatform): boolean =>
  isWithin(first, second, platform) || isWithin(second, first, platform)
