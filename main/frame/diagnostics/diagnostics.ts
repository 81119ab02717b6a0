/** Helps the maker's support to see what happened on a member's machine. */
import { DiagnosticLogChannels } from '../../../shared/frame/diagnostic-log.ts'
import { SupportBundleChannels } from '../../../shared/frame/support-bundles.ts'
import { logPlace } from '../logs/log-place.ts'
import type { Feature } from '../hub.ts'
import { makeBundleUploadMainIpc } from './bundle-upload.ts'
import { makeDiagnosticLogMainIpc } from './diagnostic-log.ts'
import { makeSupportBundles, supportBundles } from './support-bundles.ts'

export { speedTestFeature } from './speed-test.ts'
export { supportBundles } from './support-bundles.ts'

export const diagnosticsFeature: Feature = {
  name: 'diagnostics',
  channels: [DiagnosticLogChannels, SupportBundleChannels],
  start(hub) {
    const { bridge, machine, provide, userDataDir } = hub
    const { folder: logDir } = hub.use(logPlace)
    makeDiagnosticLogMainIpc(bridge, { machine, logFileFolderPath: logDir })
    makeBundleUploadMainIpc(bridge, { logDir, fetch: machine.fetch })
    provide(supportBundles, makeSupportBundles({ machine, userDataDir }))
  },
}
