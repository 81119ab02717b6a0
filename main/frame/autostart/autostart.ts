import path from 'node:path'

import { AutostartManagerChannels } from '../../../shared/frame/autostart.ts'
import type { Shell } from '../../shell/shell.ts'
import { service } from '../hub.ts'
import type { Feature } from '../hub.ts'

const SILENT = '--silent'

/** Each version of the hub has its own folder. The launcher in the folder above always starts the newest. */
const getExePath = ({ paths }: Shell): string =>
  path.join(path.dirname(path.dirname(paths.exe)), path.basename(paths.exe))

export const AutostartFns = {
  /** Whether the hub was started without showing its window. */
  isSilentStart: ({ args, loginItem }: Shell): boolean => args.includes(SILENT) || loginItem.hasStartedHub(),
  getExePath,
  set: (shell: Shell, isOn: boolean): void => shell.loginItem.set(isOn, getExePath(shell), [SILENT]),
  isEnabled: (shell: Shell): boolean => shell.loginItem.get(getExePath(shell), [SILENT]),
}

export interface AutostartManager {
  set(isOn: boolean): void
  isEnabled(): boolean
}

export const autostartManager = service<AutostartManager>('autostart')

export const autostartFeature: Feature = {
  name: 'autostart',
  channels: [AutostartManagerChannels],
  start({ bridge, provide, shell }) {
    const manager = provide(autostartManager, {
      set: (isOn) => AutostartFns.set(shell, isOn),
      isEnabled: () => AutostartFns.isEnabled(shell),
    })
    bridge.bindEndpoints(AutostartManagerChannels, {
      set(isOn) {
        manager.set(isOn)
        return null
      },
      isEnabled: () => manager.isEnabled(),
    })
  },
}
