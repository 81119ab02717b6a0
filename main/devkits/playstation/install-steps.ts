import { isLeft, mapLeft, right } from '../../../shared/core/result.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import type { InstallSteps } from '../installer/install-steps.ts'
import { removeOldBuild } from '../installer/remove-old-build.ts'
import type { ConsoleSDK } from './sdk.ts'

/** `Message` is what the console publishes during an install, such as its progress. */
export const playStationInstallSteps = <Command extends DeployPlace, Message = never>(
  sdk: ConsoleSDK,
  readOutput?: InstallSteps<Command, Message>['readOutput'],
): InstallSteps<Command, Message> => ({
  label: `${sdk.console.toLowerCase()}InstallationRunner`,
  installError: sdk.installError,
  findPackage: ({ appDirectory }) => sdk.findPackage(appDirectory),
  async prepare(install) {
    const image = await sdk.imageInfo(install.file)
    if (isLeft(image)) return right(null)
    const args = sdk.uninstall(install.command.hostName, image.right.titleId)
    const removal = await removeOldBuild(install, { tool: sdk.tools.ctrl, args })
    return mapLeft(removal, sdk.installError.make)
  },
  callTool: ({ command, file }) => ({
    tool: sdk.tools.ctrl,
    args: sdk.install(command.hostName, file),
    cwd: command.appDirectory,
  }),
  ...(readOutput && { readOutput }),
  /** If the tool did not start, two errors are published: the reason, and then the exit code. */
  judge({ tell, fail }, end) {
    if (isLeft(end)) fail(sdk.installError.make(end.left))
    const { code, errorOutput } = isLeft(end) ? { code: end.left.errno ?? null, errorOutput: '' } : end.right
    if (code === 0) tell({ type: 'install-success' })
    else fail(sdk.installError.make({ code, ...sdk.describeLog?.(errorOutput) }))
  },
})
