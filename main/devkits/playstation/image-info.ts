/** Uses the publishing tools to read which game a package contains. */
import { stat } from 'node:fs/promises'

import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PackageCodec } from '../../../shared/devkits/playstation/records.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import { askTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { checkExitCode } from './tool-answers.ts'

/** How the lines with the version start. */
export interface ImageLines {
  version: readonly string[]
  /** PS4 packages list several versions, and the first one is the game's. */
  firstVersionCounts: boolean
}

const fieldOf = (line: string, { version }: ImageLines): keyof Package | null => {
  if (line.startsWith('Title ID:')) return 'titleId'
  if (line.startsWith('Title Name')) return 'titleName'
  if (version.some((beginning) => line.startsWith(beginning))) return 'version'
  return line.startsWith('Content ID:') ? 'contentId' : null
}

/** The title id comes from the package and is passed to other tools, which must not take it for an option. */
const IS_TITLE_ID = /^\w+$/

/** Null if a field is missing. */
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

/** Cards ask every few seconds, so the tool runs again only if the package has changed. */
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
    // A failure is not cached.
    if (isLeft(answer) && known.get(file) === entry) known.delete(file)
    return answer
  }
}
