import { useState } from 'react'
import { generatePath } from 'react-router'

import type { CrashEvent } from '../../../shared/api/crash-events/records.ts'
import { openOutside } from '../../foundation/helpers/helpers.ts'
import { useCorelibState } from '../../foundation/hooks/hooks.ts'
import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { consolePath } from '../../foundation/vocabulary/web-console-routes.ts'
import { ChevronIcon, Direction, DownloadIcon } from '../../icons/core/core-icons.ts'
import type { EventNames } from '../../page-shell/data/replies/events.ts'
import { useQueryTenantConfigs } from '../../page-shell/data/tenant.ts'
import { DownloadSymbolButton } from './download-symbol-button.tsx'
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  DropdownItem,
  DropdownMenu,
  FormDialog,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import styles from './event.module.css'

const click = CLICK_DATA_EVENTS_WEB

interface DownloadDropdownMenuProps {
  asked: EventNames
  crash: CrashEvent
  /** Whether the log and the crash context exist. */
  hasLog: boolean
  hasContext: boolean
}

export function DownloadDropdownMenu({ asked, crash, hasLog, hasContext }: DownloadDropdownMenuProps) {
  const { namespace, gameId } = asked
  const tenant = useQueryTenantConfigs({ namespace })
  const hasSymbolServer = tenant.data?.config.allowed_symbol_servers?.includes(gameId) ?? false
  const [isRefused, setIsRefused] = useState(false)
  const { dmp_file_url: dumpUrl, crash_xml_url: contextUrl, log_file_url: logUrl } = crash
  return (
    <>
      <DropdownMenu
        className={styles.download}
        clickData={click.GAME_CRASH_DETAIL_DOWNLOAD}
        customToggle={({ open, toggle }) => (
          <Button
            buttonVariant="text"
            title={t('downloadDropdownMenu.download')}
            isOpen={open}
            onClick={() => toggle()}
          >
            {tenant.isLoading ? <ThreeDotsLoading loadingSize="sm" /> : <DownloadIcon size={16} />}
            <span className={styles.downloadWord}>{t('downloadDropdownMenu.download')}</span>
            <ChevronIcon iconDirection={Direction.down} size={14} useDefaultColor={false} />
          </Button>
        )}
        items={
          <>
            <DownloadSymbolButton
              {...asked}
              buildId={crash.build_id}
              label={t('downloadDropdownMenu.buildSymbol')}
              clickData={click.GAME_CRASH_DETAIL_DOWNLOAD_SYMBOL}
            />
            <DropdownItem
              disabled={!dumpUrl}
              clickData={click.GAME_CRASH_DETAIL_DOWNLOAD_DUMP_FILES}
              onClick={() => (hasSymbolServer ? openOutside(dumpUrl) : setIsRefused(true))}
            >
              {t('downloadDropdownMenu.dumpFiles')}
            </DropdownItem>
            <DropdownItem
              disabled={!contextUrl || !hasContext}
              clickData={click.GAME_CRASH_DETAIL_DOWNLOAD_XML_FILES}
              onClick={() => openOutside(contextUrl)}
            >
              {t('downloadDropdownMenu.xmlFiles')}
            </DropdownItem>
            <DropdownItem
              disabled={!logUrl || !hasLog}
              clickData={click.GAME_CRASH_DETAIL_DOWNLOAD_LOG_FILES}
              onClick={() => openOutside(logUrl)}
            >
              {t('downloadDropdownMenu.logFiles')}
            </DropdownItem>
          </>
        }
      />
      {isRefused && <DownloadUnavailableDialog gameId={gameId} onClose={() => setIsRefused(false)} />}
    </>
  )
}

function DownloadUnavailableDialog({ gameId, onClose }: { gameId: string; onClose(): void }) {
  const { baseUrl } = useCorelibState().corelibState
  function openSettings() {
    openOutside(`${baseUrl}${generatePath(consolePath.integrations, { gameId })}`)
    onClose()
  }
  return (
    <FormDialog
      isQuestion
      title={t('downloadUnavailableDialog.title')}
      action={t('downloadUnavailableDialog.button.confirm')}
      onAction={openSettings}
      dismissal={t('common.close')}
      onClose={onClose}
    >
      <RichText i18nKey="downloadUnavailableDialog.content" components={{ 1: <br />, 2: <br /> }} />
    </FormDialog>
  )
}
