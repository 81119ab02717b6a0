import { useEffect } from 'react'

import { inTurn } from '../../../shared/core/in-turn.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { autostartManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { getAppSetting } from '../../foundation/state/state.ts'
import { useSaveSettings } from '../save-settings.ts'

/** The system may have lost what the member has chosen. What it does on its own beyond that is left alone. */
async function restoreAutostart(): Promise<void> {
  const { autoStartNimbrelOnWinStart } = await getAppSetting()
  if (!autoStartNimbrelOnWinStart || (await autostartManagerRendererProxy.isEnabled())) return
  await autostartManagerRendererProxy.set(true)
}

/** What is restored must not undo what the member changes meanwhile. */
const oneByOne = inTurn()

const report = reportTo('[settings] / autostart')

/** The system decides what starts with it, so it comes first, and the setting follows. */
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
