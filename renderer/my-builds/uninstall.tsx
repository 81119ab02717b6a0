import { useCallback } from 'react'

import { isRight } from '../../shared/core/result.ts'
import { useOpened, useTask } from '../foundation/hooks/hooks.ts'
import { TOAST_MS, useNotify } from '../foundation/overlay/overlay.ts'
import { getAppSetting } from '../foundation/state/state.ts'
import { buildLabel, useInstallationEngine } from '../installation/installation.ts'
import { t } from '../texts/texts.ts'
import { FormDialog } from '../widgets/screen/screen.ts'
import type { MyBuild } from './my-build.ts'

const listNames = (builds: readonly MyBuild[]) => builds.map(({ build }) => buildLabel(build)).join(', ')

interface Asked {
  builds: readonly MyBuild[]
  onDone(): void
}

/**
 * Asks the member, then uninstalls. `isBusy` stays true until the builds are removed, even if the member closes the
 * dialog earlier.
 */
export function useUninstall() {
  const engine = useInstallationEngine()
  const notify = useNotify()
  const { opened: asked, open, close } = useOpened<Asked>()
  const { isBusy, run } = useTask()

  const ask = useCallback((builds: readonly MyBuild[], onDone = () => {}) => open({ builds, onDone }), [open])

  /** Removes the build for every track that uses it, because this page shows what is on the disk. */
  async function remove({ control }: MyBuild, isRemoveAll: boolean): Promise<boolean> {
    const job = { controlReference: control.reference, isRemoveEverything: true, isRemoveAll }
    const removed = await engine?.actionApis.addUninstallJob(job)
    return removed !== undefined && isRight(removed)
  }
  async function uninstall({ builds, onDone }: Asked) {
    const { deleteEntireFolderOnUninstall } = await getAppSetting()
    const areGone = await Promise.all(builds.map((build) => remove(build, deleteEntireFolderOnUninstall)))
    const remaining = builds.filter((_, at) => !areGone[at])
    if (remaining.length === 0) notify.success(t('myBuilds.uninstall.toast'), TOAST_MS)
    else notify.warn(`Not uninstalled yet: ${listNames(remaining)}. Kelvo Hub tries again by itself.`)
    onDone()
    close()
  }
  return {
    isBusy,
    ask,
    dialog: asked && (
      <UninstallBuildDialog
        buildName={listNames(asked.builds)}
        isLoading={isBusy}
        onUninstall={() => run(() => uninstall(asked))}
        onClose={close}
      />
    ),
  }
}

interface UninstallBuildDialogProps {
  buildName: string
  isLoading: boolean
  onUninstall(): void
  onClose(): void
}

/** The member may close the dialog while the builds are removed. That doesn't stop the removal. */
const UninstallBuildDialog = ({ buildName, isLoading, onUninstall, onClose }: UninstallBuildDialogProps) => (
  <FormDialog
    isQuestion
    isDestructive
    title={t('myBuilds.uninstallDialog.uninstall.header')}
    action={t('myBuilds.uninstallDialog.uninstall')}
    onAction={onUninstall}
    isBusy={isLoading}
    onClose={onClose}
  >
    <p>{t('myBuilds.uninstallDialog.uninstall.body', { label: buildName })}</p>
    <p>{t('myBuilds.uninstallDialog.uninstall.confirmation')}</p>
  </FormDialog>
)
