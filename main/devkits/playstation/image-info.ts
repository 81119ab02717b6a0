/** What game a package holds, as the publishing tools tell it. */
import { stat } from 'node:fs/promises'

import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PackageCodec } from '../../../shared/devkits/playstation/records.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import { askTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { checkExitCode } from './tool-answers.ts'

/** How the lines begin that tell of a package. */
export interface ImageLines {
  version: readonly string[]
  /** Packages for the one console tell several versions, of which the first is theirs. */
  firstVersionCounts: boolean
}

const fieldOf = (line: string, { version }: ImageLines): keyof Package | null => {
  if (line.startsWith('Title ID:')) return 'titleId'
  if (line.startsWith('Title Name')) return 'titleName'
  if (version.some((beginning) => line.startsWith(beginning))) return 'version'
  return line.startsWith('Content ID:') ? 'contentId' : null
}

/** Other tools get it as an argument, and whoever made the package has written it there: it must not pass for an option. */
const IS_TITLE_ID = /^\w+$/

/** Null when the tool does not tell everything. */
export function readImage(output: string, lines: ImageLines): Package | null {
  const image: Partial<Package> = {}
  for (const line of output.split('\n')) {
    const field = fieldOf(line, lines)
    const value = line.split(':')[1]?.trim()
    const isLater = field === 'version' && lines.firstVersionCounts && image.version !== undefined
    if (field !== null && value !== undefined && !isLater) image[field] = value
  }
  return PackageCodec.is(image) && IS_TITLE_ID.test(image.titleId) ? image : null
}

type ImageAnswer<Sign extends string> = Result<ErrorRecord<Sign>, Package>

/** Cards ask every few seconds: the tool runs again only for a package that has changed. */
export function makeImageReader<Sign extends string>(
  tool: string,
  lines: ImageLines,
  error: ErrorKind<Sign, unknown>,
  options: ToolOptions = {},
): (file: string) => Promise<ImageAnswer<Sign>> {
  const known = new Map<string, { state: string; answer: Promise<ImageAnswer<Sign>> }>()

  async function read(file: string): Promise<ImageAnswer<Sign>> {
    const run = checkExitCode(await askTool(tool, ['img_info', file], options))
    if (isLeft(run)) return left(error.make(run.left))
    const image = readImage(run.right.stdout, lines)
    return image ? right(image) : left(error.make(null))
  }

  return async (file) => {
    const found = await stat(file).catch(() => null)
    const state = found ? `${found.size} ${found.mtimeMs}` : 'missing'
    const last = known.get(file)
    if (last?.state === state) return last.answer
    const entry = { state, answer: read(file) }
    known.set(file, entry)
    const answer = await entry.answer
    // What has failed once may work the next time.
    if (isLeft(answer) && known.get(file) === entry) known.delete(file)
    return answer
  }
}
