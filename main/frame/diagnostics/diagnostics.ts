/** What helps the maker's support to see what happened on a member's machine. */
import { DiagnosticLogChannels } from '../../../shared/frame/diagnostic-log.ts'
import { logPlace } from '../logs/log-place.ts'
import type { Feature } from '../hub.ts'
import { makeDiagnosticLogMainIpc } from './diagnostic-log.ts'
import { makeSupportBundles, supportBundles } from './support-bundles.ts'

export { speedTestFeature } from './speed-test.ts'
export { supportBundles } from './support-bundles.ts'

export const diagnosticsFeature: Feature = {
  name: 'diagnostics',
  channels: [DiagnosticLogChannels],
  start(hub) {
    const { bridge, machine, provide, userDataDir } = hub
    makeDiagnosticLogMainIpc(bridge, { machine, logFileFolderPath: hub.use(logPlace).folder })
    provide(supportBundles, makeSupportBundles({ machine, userDataDir }))
  },
}
