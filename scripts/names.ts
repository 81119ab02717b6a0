/**
 * Refuses a name that two modules of the page or of the main process export: an editor's automatic import could take
 * the wrong one.
 */
import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

/** The modules of one side can import each other. */
const SIDES = [/^(renderer|shared)\//, /^(main|worker|shared)\//]
const IS_APART = /\.(test|gallery)\.tsx?$|\.d\.ts$|\/(testing|samples|gallery)\/|\/testing\.tsx$/

/** Folders whose modules share names on purpose: the two widget kits, and the modules of each service. */
const FAMILIES = ['renderer/widgets/', 'renderer/icons/', 'renderer/page-shell/data/', 'shared/api/']

/** Either a place and the component that fills it, or a component and the front file that loads it later. */
const LOADED_LATER =
  'AssignDeviceDialog BuildStatusesDialog ChannelInvitationNotGrantedAccessDialog CustomPlayDialog FlightRecorder LaunchArgumentsDialog TrackWishDialog'
const ALIKE =
  'Pagination PassiveDiagnostic PassiveDiagnosticCodec PlatformIcon SessionCodec User bindToStorage channels formatDuration gameMenus sortFilterHelper useCreateGame useVersionList'
const intended = new Set(`${LOADED_LATER} ${ALIKE}`.split(' '))

const EXPORTED = /^export (?:async )?(?:const|let|function\*?|class|interface|type) (\w+)/gm

const listed = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.ts', '*.tsx'], {
  encoding: 'utf8',
})
const files = listed
  .split('\n')
  .filter((file) => SIDES.some((side) => side.test(file)) && !IS_APART.test(file))
const exported = files.flatMap((file) =>
  Array.from(readFileSync(file, 'utf8').matchAll(EXPORTED), ([, name = '']) => ({ name, file })),
)
const faults = new Set<string>()
for (const side of SIDES) {
  const ofSide = exported.filter(({ name, file }) => side.test(file) && !intended.has(name))
  for (const [name, places] of Map.groupBy(ofSide, (one) => one.name)) {
    const modules = [...new Set(places.map(({ file }) => file))]
    const isFamily = FAMILIES.some((family) => modules.every((file) => file.startsWith(family)))
    if (modules.length > 1 && !isFamily) faults.add(`${name} is exported by ${modules.join(' and ')}`)
  }
}
for (const fault of faults) console.error(fault)
process.exitCode = faults.size === 0 ? 0 : 1
