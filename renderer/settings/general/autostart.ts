import { useEffect } from 'react'

import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { autostartManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { useSaveSettings } from '../save-settings.ts'

/** The system may have lost what the member has chosen. What it does on its own beyond that is left alone. */
async function restoreAutostart(): Promise<void> {
  if (!(await autostartManagerRendererProxy.isEnabled())) await autostartManagerRendererProxy.set(true)
}

const report = (message: unknown) => fileLogger({ scope: '[settings] / autostart', type: 'error', message })

/** The system decides what starts with it, so it comes first, and the setting follows. */
export function useAutostart(isOn: boolean) {
  const { save, tellFailed } = useSaveSettings()
  useEffect(() => {
    if (isOn) restoreAutostart().catch(report)
  }, [isOn])

  async function change(wanted: boolean): Promise<void> {
    try {
      await autostartManagerRendererProxy.set(wanted)
      const isSaved = await save({ autoStartNimbrelOnWinStart: wanted })
      if (!isSaved) await autostartManagerRendererProxy.set(isOn)
    } catch (error) {
      report(error)
      tellFailed()
    }
  }
  return { isOn, onChange: change }
}
