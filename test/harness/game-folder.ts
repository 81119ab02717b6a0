import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { makeFakeTool } from '../tools/nimbrel-cli/place-nimbrel-cli.ts'

/** Creates a folder with a game, and the maker's tool to upload it. `libsDir` may already contain other tools. */
export async function makeGameFolder(files: Record<string, string>, libsDir?: string) {
  const desk = await mkdtemp(path.join(os.tmpdir(), 'desk-'))
  const folder = path.join(desk, 'game')
  for (const [file, text] of Object.entries(files)) {
    await mkdir(path.dirname(path.join(folder, file)), { recursive: true })
    await writeFile(path.join(folder, file), text)
  }
  const sign = path.join(desk, 'goes-on')
  return {
    folder,
    tool: await makeFakeTool(libsDir ?? path.join(desk, 'libs')),
    /** A tool's order can wait until this file exists. */
    sign,
    giveSign: () => writeFile(sign, ''),
    remove: () => rm(desk, { recursive: true, force: true, maxRetries: 5 }),
  }
}
