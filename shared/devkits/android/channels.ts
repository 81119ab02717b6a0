import { channelTable, endpoint, named } from '../../bridge/channels.ts'
import { nothing, record, text, trusted } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import type { Result } from '../../core/result.ts'
import { DevkitAddressCodec, installerChannels } from '../installer.ts'
import type { AdbDevicesUnknownError, AdbShellUnknownError, AndroidFindApkObbError } from './errors.ts'
import { AndroidInstallCommandCodec, AndroidSDKDirCodec } from './records.ts'
import type { ADBDevicesDetailed, ADBShellInformationDevice, AndroidSDKCheckError } from './records.ts'

const root = '/module/gameConsoleManager/android/bridge/adb'

type DevicesError = TypeOf<typeof AdbDevicesUnknownError.codec>
type ShellError = TypeOf<typeof AdbShellUnknownError.codec>

export const channels = {
  adb: channelTable(
    { root, requests: '' },
    {
      /** Returns the path of the SDK. It is checked only once, when the hub starts. */
      checkSDK: endpoint(nothing, trusted<Result<AndroidSDKCheckError, string>>()),
      getCurrentPathAndroidSDK: endpoint(nothing, trusted<Result<null, string>>()),
      /** The new folder is used after the hub restarts. */
      addAndroidSDKDir: endpoint(AndroidSDKDirCodec),
      findApkObbFilePathsInAppDir: named(
        'findApkObbInDir',
        endpoint(text, trusted<Result<AndroidFindApkObbError, string>>()),
      ),

      // Without a usable SDK, the next two requests return null.
      listDevices: named(
        'devices/list',
        endpoint(nothing, trusted<Result<DevicesError, ADBDevicesDetailed[]> | null>()),
      ),
      informationDevice: named(
        'shell/infodevice',
        endpoint(
          record({ serialNumber: DevkitAddressCodec }),
          trusted<Result<ShellError, ADBShellInformationDevice> | null>(),
        ),
      ),
    },
  ),
  installer: installerChannels(root, AndroidInstallCommandCodec),
}
