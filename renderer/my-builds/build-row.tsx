import clsx from 'clsx'
import { memo } from 'react'

import { formatKiloBytes } from '../../shared/text/sizes.ts'
import { COMMON_FORMAT_TIME, formatDate, formatPrefferedDateFormat } from '../foundation/dates/dates.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { PlatformSymbol } from '../foundation/platforms/platforms.ts'
import { useConsoleState, usePreferredDateFormat } from '../foundation/state/state.ts'
import { transformPlatformName } from '../foundation/vocabulary/constants.ts'
import { TrashCanIcon } from '../icons/core/core-icons.ts'
import { buildLabel, tellRefusal, useInstallationEngine } from '../installation/installation.ts'
import {
  describeForProgress,
  isUnfinished,
} from '../installation-orchestration/installation-orchestration.ts'
import { t } from '../texts/texts.ts'
import {
  BareCheckbox,
  Button,
  ButtonSize,
  ButtonVariant,
  Note,
  RowActions,
  TableCell,
  TwoLines,
} from '../widgets/screen/screen.ts'
import { BuildWork } from './build-work.tsx'
import { describeRow } from './my-build.ts'
import type { MyBuild } from './my-build.ts'
import { PlayButton } from './play-button.tsx'
import { RowMenu } from './row-menu.tsx'

interface TableBodyRowProps {
  my: MyBuild
  isSelected: boolean
  onSelectBuild(buildId: string): void
  onUninstall(builds: readonly MyBuild[]): void
}

/** Memoized, so that a row is drawn again only when its build changes. */
export const TableBodyRow = memo(function TableBodyRow(props: TableBodyRowProps) {
  const { my, isSelected, onSelectBuild, onUninstall } = props
  const { build, version, isDeleted, sizeBytes, control } = my
  const { isSelectable } = describeRow(my)
  const isChosen = isSelected && isSelectable
  return (
    <tr className={clsx(isChosen && 'selected')}>
      <TableCell>
        <BareCheckbox
          aria-label={buildLabel(build)}
          value={isChosen}
          disabled={!isSelectable}
          onClick={() => onSelectBuild(build.id)}
        />
      </TableCell>
      <TableCell>
        <TwoLines
          second={
            <>
              {isDeleted ? 'Deleted from the studio' : version.version_string} /{' '}
              <PlatformSymbol platform={build.platform_name} /> {transformPlatformName(build.platform_name)}
            </>
          }
        >
          {buildLabel(build)}
        </TwoLines>
      </TableCell>
      <TableCell className="isSecondary">
        {isUnfinished(my.installed.state) ? (
          '-'
        ) : (
          <InstalledDate timeMs={control.binding.criteria.installationDate} />
        )}
      </TableCell>
      <TableCell className="isNumber">
        {sizeBytes === undefined ? '-' : formatKiloBytes(sizeBytes / 1024)}
      </TableCell>
      <TableCell>
        <Actions my={my} onUninstall={() => onUninstall([my])} />
      </TableCell>
    </tr>
  )
})

function InstalledDate({ timeMs }: { timeMs: number }) {
  const { isUKDateFormat } = usePreferredDateFormat()
  if (!timeMs) return '-'
  return (
    <TwoLines isValue second={formatDate(timeMs, COMMON_FORMAT_TIME)}>
      {formatPrefferedDateFormat({ date: timeMs, isUKFormat: isUKDateFormat })}
    </TwoLines>
  )
}

/** Why a build can't be used although nothing works on it. */
const standstills: Partial<Record<MyBuild['installed']['state'], string>> = {
  away: 'Drive not connected',
  removing: 'Uninstalling ...',
  'half removed': 'Not removed completely',
}

function Actions({ my, onUninstall }: { my: MyBuild; onUninstall(): void }) {
  const { hasWork, isPlaying, isServer, canPlay, canRepair, hasMenu, hasUninstall } = describeRow(my)
  const standstill = standstills[my.installed.state]
  return (
    <RowActions>
      {hasWork && <BuildWork my={my} />}
      {standstill && <Note>{standstill}</Note>}
      {canPlay && <PlayButton my={my} isPlaying={isPlaying} isServer={isServer} />}
      {canRepair && <Repair my={my} />}
      {hasMenu && <RowMenu my={my} onUninstall={onUninstall} />}
      {hasUninstall && <Uninstall my={my} onClick={onUninstall} />}
    </RowActions>
  )
}

function Repair({ my }: { my: MyBuild }) {
  const engine = useInstallationEngine()
  const notify = useNotify()
  const { isBusy, run } = useTask()
  const { binding } = my.control
  async function repair() {
    const begun = await engine?.actionApis.doRepair({
      binding,
      additionalData: describeForProgress(my, binding.criteria.gameId),
    })
    if (begun) tellRefusal({ notify }, 'The build cannot be repaired', begun)
  }
  return (
    <>
      <Note type="warning">{t('AppComponent.gameInstallation.brokenFile')}</Note>
      <Button buttonSize={ButtonSize.small} disabled={isBusy} onClick={() => run(repair)}>
        {t('AppComponent.gameInstallation.repair')}
      </Button>
    </>
  )
}

function Uninstall({ my, onClick }: { my: MyBuild; onClick(): void }) {
  const { consoleState } = useConsoleState()
  const isRunning = my.installed.isOnConsole || consoleState?.get(my.build.id)?.isRunning === true
  return (
    <Button
      buttonVariant={ButtonVariant.text}
      buttonSize={ButtonSize.small}
      icon={<TrashCanIcon size={16} />}
      disabled={isRunning}
      title={
        isRunning
          ? t('MyBuildsPage.table.tooltip.currentBuildIsRunning')
          : t('MyBuildsPage.table.status.uninstall')
      }
      onClick={onClick}
    />
  )
}
