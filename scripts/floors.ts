/**
 * Keeps the house's floors: what everything stands on imports nothing that stands on it, and a feature is entered
 * by its front file, "channels/channels.tsx". The widgets have one door for all who stand above them. Prints the
 * imports that do otherwise.
 */
import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import path from 'node:path'

/** From the ground up. A folder imports those of its own floor and below; every other folder is a feature. */
const FLOORS: Record<string, readonly (readonly string[])[]> = {
  main: [['processes', 'bridge', 'shell', 'files', 'frame']],
  renderer: [['texts', 'icons', 'styles', 'foundation', 'widgets', 'testing'], ['page-shell']],
}

const DOOR_TO_WIDGETS = 'renderer/widgets/screen/screen.ts'

/** These put everything together. */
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
  if (to.floor > from.floor) return `${to.folder} stands above ${from.folder}`
  const isAtDoor = to.folder !== 'widgets' || imported === DOOR_TO_WIDGETS
  if (from.floor > to.floor && !isAtDoor) return `widgets are entered by ${DOOR_TO_WIDGETS}`
  const isFeature = to.floor === FLOORS[to.side]!.length
  if (isFeature && !isFrontFile(imported)) return `${to.folder} is entered by its front file`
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
