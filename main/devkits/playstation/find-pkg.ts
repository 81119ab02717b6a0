import type { Result } from '../../../shared/core/result.ts'
import type { FindPkgError, FindPkgErrors } from '../../../shared/devkits/playstation/find-pkg-errors.ts'
import { findPackage } from '../installer/find-package.ts'

export const findPkgFilePathsinAppDir = <Console extends string>(
  appDirectory: string,
  { missing, ambiguous, unknown }: FindPkgErrors<Console>,
): Promise<Result<FindPkgError<Console>, string>> =>
  findPackage(appDirectory, {
    extensions: ['.pkg'],
    filesOnly: true,
    missing: () => missing.make(null),
    ambiguous: () => ambiguous.make(null),
    unreadable: unknown.make,
  })
