import { useState } from 'react'

import { isRight } from '../../shared/core/result.ts'
import { analyticEvent } from '../foundation/analytics/analytics.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { TOAST_MS, useNotify } from '../foundation/overlay/overlay.ts'
import { ActionAppProxy } from '../foundation/proxies/proxies.ts'
import { isPowerUser, isQAUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { useRecordStores } from '../installation-orchestration/cache/cache.ts'
import {
  BuildStatusesDialog,
  RenameFolderDialog,
  TrackDropdownItem,
  TrackDropdownItemGlobal,
  TrackDropdownItemLocal,
  useInstallationEngine,
} from '../installation/installation.ts'
import { WhenLoaded } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'
import { DropdownMenu } from '../widgets/screen/screen.ts'
import type { MyBuild } from './my-build.ts'
import { useVerify } from './use-verify.ts'

interface RowMenuProps {
  my: MyBuild
  onUninstall(): void
}

type DialogName = 'statuses' | 'rename'

export function RowMenu({ my, onUninstall }: RowMenuProps) {
  const [dialog, setDialog] = useState<DialogName | null>(null)
  const close = () => setDialog(null)
  return (
    <>
      <DropdownMenu
        clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_THREE_DOTS}
        items={() => <Entries my={my} onUninstall={onUninstall} onOpen={setDialog} />}
      />
      {dialog === 'rename' && <RenameFolder my={my} onClose={close} />}
      {dialog === 'statuses' && <ChangeStatuses my={my} onClose={close} />}
    </>
  )
}

interface EntryProps {
  children: string
  clickData: string
  isWarning?: boolean
  onClick(): void
}

/** Reports clicks by key to analytics, which already counts the clicks of the mouse. */
const Entry = ({ onClick, ...props }: EntryProps) => (
  <TrackDropdownItem
    isChild
    {...props}
    onClick={({ detail }) => {
      if (detail === 0) analyticEvent.onGlobalClickButton(props.clickData)
      onClick()
    }}
  />
)

function Entries({ my, onUninstall, onOpen }: RowMenuProps & { onOpen(dialog: DialogName): void }) {
  const { roles } = useMember().user
  const verify = useVerify()
  const { actions, installed, isDeleted } = my
  const isIdle = !actions.includes('playing')
  return (
    <>
      {!isDeleted && (isPowerUser(roles) || isQAUser(roles)) && (
        <>
          <TrackDropdownItemGlobal />
          <Entry
            clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_CHANGE_STATUSES}
            onClick={() => onOpen('statuses')}
          >
            {t('InstallationView.changeStatus')}
          </Entry>
        </>
      )}
      <TrackDropdownItemLocal />
      <Entry
        clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_OPEN_FOLDER}
        onClick={() => void ActionAppProxy.openPath(installed.folder)}
      >
        {t('InstallationView.openFolder')}
      </Entry>
      {isIdle && actions.includes('uninstall') && (
        <Entry clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_RENAME_FOLDER} onClick={() => onOpen('rename')}>
          {t('InstallationView.renameFolder')}
        </Entry>
      )}
      {isIdle && actions.includes('verify') && (
        <Entry clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_VERIFY} onClick={() => void verify(my)}>
          {t('InstallationView.verify')}
        </Entry>
      )}
      {isIdle && actions.includes('uninstall') && (
        <Entry isWarning clickData={CLICK_DATA_EVENTS.MY_BUILDS_BUILD_UNINSTALL} onClick={onUninstall}>
          {t('InstallationView.uninstall')}
        </Entry>
      )}
    </>
  )
}

function RenameFolder({ my, onClose }: { my: MyBuild; onClose(): void }) {
  const engine = useInstallationEngine()
  const notify = useNotify()
  const { isBusy, run } = useTask()

  async function rename(name: string): Promise<void> {
    const renamed = await engine?.actionApis.doRenameFolder({
      binding: my.control.binding,
      renamedFolderText: name,
    })
    if (renamed && isRight(renamed)) {
      notify.success('Folder renamed successfully!', TOAST_MS)
      onClose()
    } else {
      notify.warn('Folder renamed failed!', TOAST_MS)
    }
  }
  return (
    <RenameFolderDialog
      title={t('InstallationView.renameFolder')}
      folderName={my.installed.folder.split(/[/\\]/).at(-1) ?? ''}
      isBusy={isBusy}
      answer={async (name) => run(() => rename(name))}
      close={onClose}
    />
  )
}

function ChangeStatuses({ my, onClose }: { my: MyBuild; onClose(): void }) {
  const { namespace } = useMember()
  const stores = useRecordStores()
  const { gameId, buildId } = my.control.binding.criteria
  return (
    <WhenLoaded>
      <BuildStatusesDialog
        namespace={namespace}
        gameId={gameId}
        build={my.build}
        onSaved={() => void stores?.builds.fetch([{ gameId, buildId }])}
        onClose={onClose}
      />
    </WhenLoaded>
  )
}
