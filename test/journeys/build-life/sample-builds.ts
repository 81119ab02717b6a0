/** A series of builds as in a real studio: most files stay the same, and some change in every possible way. */
import { changed, concat, generated, slice, inserted } from '../../../studio/content/content.ts'
import type { Content } from '../../../studio/content/content.ts'
import type { Random } from '../../random.ts'

export type Files = Record<string, Content>

const BLOCK = 65_536
/**
 * The sizes around BLOCK test the edges: 65,535 bytes do not quite fill one block of that size,
 * 65,536 fill it exactly, and 65,537 need a second one.
 */
const SIZES = [0, 1, 700, BLOCK - 1, BLOCK, BLOCK + 1, 3 * BLOCK, 300_000, 400_000, 1_500_001]
const PATHS = [
  'readme.txt',
  'engine.dll',
  'data/level 1.pak',
  'data/level 1.pak-.bak',
  'data/maps/Élan.umap',
  'data/maps/deep/er/still.bin',
  'data/movies/intro.mp4',
  'data/sounds.pak',
  // This path is a file in some builds, and a folder in others.
  'shape',
  'shape/inner.pak',
  'shape/inner.pak/core.pak',
]

/**
 * The slash matters: "shape/inner.pak" is below "shape", but "shapes" would not be.
 */
const isBelow = (file: string, other: string) => file.startsWith(`${other}/`)

/** A path cannot be both a file and the folder of another file. */
const fits = (files: Files, file: string) =>
  Object.keys(files).every((other) => other !== file && !isBelow(file, other) && !isBelow(other, file))

/**
 * The name drawn from random makes new content each time, even for the same size.
 */
const made = (random: Random, bytes: number) => generated(`file ${random.next()}`, bytes)
const fresh = (random: Random) => made(random, random.pick(SIZES))

/**
 * The count is the number of attempts. A path that is taken or does not fit is skipped, so fewer
 * files may be added.
 */
function addFiles(files: Files, random: Random, count: number): void {
  for (let left = count; left > 0; left--) {
    const file = random.pick(PATHS)
    if (fits(files, file)) files[file] = fresh(random)
  }
}

export function firstFiles(random: Random): Files {
  const files: Files = {}
  addFiles(files, random, 9)
  return files
}

type Change = (content: Content, random: Random) => Content

/**
 * For 700 bytes the position is 0 to 699. Empty content gives 0 instead of -1.
 */
const randomPosition = (content: Content, random: Random) => random.between(0, Math.max(0, content.bytes - 1))

const CHANGES: readonly Change[] = [
  (content, random) => changed(content, { at: randomPosition(content, random), bytes: 5 }),
  (content, random) => inserted(content, { at: randomPosition(content, random), bytes: 11 }),
  (content, random) => inserted(content, { at: 0, bytes: random.pick([1, BLOCK]) }),
  (content, random) => slice(content, 0, randomPosition(content, random)),
  (content, random) => slice(content, randomPosition(content, random)),
  (content, random) => concat(content, fresh(random)),
  (content, random) => {
    // Swaps the two parts. With 700 bytes and a middle of 200, bytes 200 to 699 come first, then 0
    // to 199, so all old bytes remain but at other positions.
    const middle = randomPosition(content, random)
    return concat(slice(content, middle), slice(content, 0, middle))
  },
  (content, random) => made(random, content.bytes),
  () => generated('', 0),
]

export function nextFiles(before: Files, random: Random): Files {
  const files: Files = {}
  for (const [file, content] of Object.entries(before)) {
    // Up to 15 the file is dropped, from 16 to 25 it is changed and gets a randomly picked path,
    // from 26 to 65 it is changed in place, and above that it stays as it is.
    const fate = random.between(1, 100)
    if (fate <= 15) continue
    const path = fate <= 25 ? random.pick(PATHS) : file
    // A file is also lost if an earlier one has taken its path or blocks it.
    if (fits(files, path)) files[path] = fate <= 65 ? random.pick(CHANGES)(content, random) : content
  }
  // Added last, so new files only get paths that the old ones have left free.
  addFiles(files, random, 3)
  return files
}
