import type { ReactNode } from 'react'

import {
  changeAppSetting,
  useAppSettings,
  useAppState,
  WindowModeShell,
} from '../../foundation/state/state.ts'
import type { WindowMode } from '../../foundation/state/state.ts'
import { FramelessTitleBar } from '../../widgets/screen/screen.ts'
import { UpdateDefaultDownloadDir } from './update-default-download-dir.tsx'

const WINDOW: WindowMode = {
  setResizable: false,
  setMinimumSize: { width: 600, height: 400 },
  setSize: { width: 600, height: 400 },
  onApply: (window) => void window.center(),
}

/** On the first start, members confirm the download folder before they can use the hub. */
export function DownloadFolderGate({ children }: { children: ReactNode }) {
  const { frame } = useAppState().ui
  if (useAppSettings()?.isDefaultDownloadDirUpdated) return children
  return (
    <WindowModeShell value={WINDOW}>
      <FramelessTitleBar titleBarProps={frame ?? undefined}>
        <UpdateDefaultDownloadDir
          setDefaultDownloadDirUpdated={() => changeAppSetting({ isDefaultDownloadDirUpdated: true })}
        />
      </FramelessTitleBar>
    </WindowModeShell>
  )
}
