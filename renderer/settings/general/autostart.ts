import { useEffect } from 'react'

import { inTurn } from '../../../shared/core/in-turn.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { autostartManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { getAppSetting } from '../../foundation/state/state.ts'
import { useSaveSettings } from '../save-settings.ts'

/** Switches autostart on again if the system has lost it. Never switches it off. */
async function restoreAutostart(): Promise<void> {
  const { autoStartNimbrelOnWinStart } = await getAppSetting()
  if (!autoStartNimbrelOnWinStart || (await autostartManagerRendererProxy.isEnabled())) return
  await autostartManagerRendererProxy.set(true)
}

/** In order, so that restoring can't undo a change that the member makes at the same time. */
const oneByOne = inTurn()

const report = reportTo('[settings] / autostart')

/** Changes the system first, and stores the setting only if that worked. */
export function useAutostart(isOn: boolean) {
  const { save, tellFailed } = useSaveSettings()
  useEffect(() => {
    if (isOn) oneByOne(restoreAutostart).catch(report)
  }, [isOn])

  async function change(wanted: boolean): Promise<void> {
    await autostartManagerRendererProxy.set(wanted)
    const isSaved = await save({ autoStartNimbrelOnWinStart: wanted })
    if (!isSaved) await autostartManagerRendererProxy.set(isOn)
  }
  return {
    isOn,
    onChange: (wanted: boolean) =>
      oneByOne(() => change(wanted)).catch((error: unknown) => {
        report(error)
        tellFailed()
      }),
  }
}
