import { readdir } from 'node:fs/promises'
import path from 'node:path'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { describeFailure } from '../tools/failure.ts'
import type { Failure } from '../tools/failure.ts'

export interface PackageRules<Problem extends ErrorRecord> {
  /** In small letters, with their dot. */
  extensions: readonly string[]
  /** Otherwise a folder or a link of that name counts as well. */
  filesOnly: boolean
  missing(): Problem
  ambiguous(names: string[]): Problem
  unreadable(failure: Failure): Problem
}

/** The absolute path of the one package that a build folder must hold. */
export async function findPackage<Problem extends ErrorRecord>(
  folder: string,
  { extensions, filesOnly, ...problems }: PackageRules<Problem>,
): Promise<Result<Problem, string>> {
  try {
    const entries = await readdir(folder, { withFileTypes: true })
    const names = entries
      .filter((entry) => !filesOnly || entry.isFile())
      .map((entry) => entry.name)
      .filter((name) => extensions.includes(path.extname(name).toLowerCase()))
    const [name] = names
    if (name === undefined) return left(problems.missing())
    return names.length === 1 ? right(path.resolve(folder, name)) : left(problems.ambiguous(names))
  } catch (thrown) {
    return left(problems.unreadable(describeFailure(thrown)))
  }
}
