import path from 'node:path'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { listFolder } from '../../files/list-folder.ts'
import { toFailure } from '../tools/failure.ts'
import type { Failure } from '../tools/failure.ts'

interface PackageRules {
  /** In lower case, with the dot. */
  extensions: readonly string[]
  /** If false, folders and links with such a name also count as packages. */
  filesOnly: boolean
  missing(): ErrorRecord
  ambiguous(names: string[]): ErrorRecord
  unreadable(failure: Failure): ErrorRecord
}

type ProblemOf<Rules extends PackageRules> = ReturnType<Rules['missing' | 'ambiguous' | 'unreadable']>

/** Returns the absolute path of the package. A build folder must contain exactly one. */
export async function findPackage<Rules extends PackageRules>(
  folder: string,
  rules: Rules,
): Promise<Result<ProblemOf<Rules>, string>> {
  const { extensions, filesOnly } = rules
  const fail = (problem: ErrorRecord) => left(problem as ProblemOf<Rules>)
  try {
    const entries = await listFolder(folder)
    const names = entries
      .filter((entry) => !filesOnly || entry.isFile())
      .map((entry) => entry.name)
      .filter((name) => extensions.includes(path.extname(name).toLowerCase()))
    const [name] = names
    if (name === undefined) return fail(rules.missing())
    return names.length === 1 ? right(path.resolve(folder, name)) : fail(rules.ambiguous(names))
  } catch (thrown) {
    return fail(rules.unreadable(toFailure(thrown)))
  }
}
