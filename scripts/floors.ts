/**
 * Checks that folders import only from their own layer and the layers below, and that a feature is imported only
 * through its front file, such as "channels/channels.tsx". Page features import all widgets from a single file. Prints
 * every import that breaks these rules.
 */
import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import path from 'node:path'

/** From the lowest layer to the highest. All folders that are not listed are features, in the top layer. */
const FLOORS: Record<string, readonly (readonly string[])[]> = {
  main: [['processes', 'bridge', 'shell', 'files', 'frame']],
  renderer: [['texts', 'icons', 'styles', 'foundation', 'widgets', 'testing'], ['page-shell']],
}

const DOOR_TO_WIDGETS = 'renderer/widgets/screen/screen.ts'

/** These files import from everywhere, because they put the whole program together. */
const ROOTS = /^(main\/start\/|main\/entry-|renderer\/(features|page)\.tsx?$|renderer\/gallery\/)/
const MAY_LOOK_INSIDE = /\.(test|gallery)\.tsx?$|\/testing\/|\/samples\//

interface Place {
  side: string
  folder: string
  floor: number
}

function placeOf(file: string): Place | null {
  const [side = '', folder = '', inside] = file.split('/')
  const floors = FLOORS[side]
  if (!floors || inside === undefined) return null
  const floor = floors.findIndex((folders) => folders.includes(folder))
  return { side, folder, floor: floor === -1 ? floors.length : floor }
}

const isFrontFile = (file: string): boolean =>
  path.basename(path.dirname(file)) === path.basename(file).replace(/\.tsx?$/, '')

function findFault(file: string, imported: string): string | null {
  const from = placeOf(file)
  const to = placeOf(imported)
  if (!from || !to || from.side !== to.side || from.folder === to.folder) return null
  if (to.floor > from.floor) return `${to.folder} is in a higher layer than ${from.folder}`
  const isAtDoor = to.folder !== 'widgets' || imported === DOOR_TO_WIDGETS
  if (from.floor > to.floor && !isAtDoor) return `import widgets from ${DOOR_TO_WIDGETS}`
  const isFeature = to.floor === FLOORS[to.side]!.length
  if (isFeature && !isFrontFile(imported)) return `import only the front file of ${to.folder}`
  return null
}

const files = execFileSync('git', ['ls-files', '-co', '--exclude-standard', 'main', 'renderer'], {
  encoding: 'utf8',
})
const faults = files
  .split('\n')
  .filter((file) => /\.tsx?$/.test(file) && !ROOTS.test(file) && !MAY_LOOK_INSIDE.test(file))
  .flatMap((file) => {
    const imports = readFileSync(file, 'utf8').matchAll(/(?:from|import)\s*\(?'(\.[^']+)'/g)
    return [...imports].flatMap(([, address = '']) => {
      const fault = findFault(file, path.posix.join(path.posix.dirname(file), address))
      return fault ? [`${file} imports ${address}: ${fault}`] : []
    })
  })
for (const fault of faults) console.error(fault)
process.exitCode = faults.length === 0 ? 0 : 1
